using System.Reflection;
using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Hosting;

/// <summary>The static fields that belong to the game running on this thread.</summary>
internal static class GameStatics
{
    private static readonly Lazy<Slot[]> Slots = new(
        () => Marked.Fields<ThreadStaticAttribute>()
            .Where(field => !field.DeclaringType!.ContainsGenericParameters)
            .Select(field => new Slot(field))
            .ToArray());

    /// <summary>Empties them, so that the thread's next game starts clean.</summary>
    public static void Clear()
    {
        foreach (var slot in Slots.Value)
            slot.Clear();
    }

    /// <summary>Destroyed components that still listen to a static event: each would act in a later life.</summary>
    public static IEnumerable<string> FindForgottenListeners() =>
        from slot in Slots.Value
        where typeof(Delegate).IsAssignableFrom(slot.Field.FieldType)
        from listener in (slot.Field.GetValue(null) as Delegate)?.GetInvocationList() ?? []
        where listener.Target is EngineObject { IsGone: true }
        select $"{listener.Target} is destroyed but {listener.Method.Name} still listens to {slot.Field.DeclaringType!.Name}.{slot.Field.Name}";

    private sealed class Slot(FieldInfo slot)
    {
        private readonly object? _empty = slot.FieldType.IsValueType ? Activator.CreateInstance(slot.FieldType) : null;

        public FieldInfo Field { get; } = slot;

        public void Clear() => Field.SetValue(null, _empty);
    }
}
