using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Velmoor.Desktop.Tests;

public class GameStaticsTests
{
    private static readonly HashSet<Type> Changeable =
    [
        typeof(List<>), typeof(Dictionary<,>), typeof(HashSet<>), typeof(Queue<>), typeof(Stack<>), typeof(SortedDictionary<,>), typeof(PriorityQueue<,>),
        typeof(ConcurrentDictionary<,>), typeof(ConcurrentQueue<>), typeof(ConditionalWeakTable<,>),
    ];

    /// <summary>A game on another thread, or the next one on this, would meet what it left behind.</summary>
    [Fact]
    public void Every_static_that_can_change_belongs_to_one_running_game()
    {
        const BindingFlags statics = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var wrong =
            from assembly in Marked.Assemblies
            where !assembly.GetName().Name!.EndsWith(".Tests", StringComparison.Ordinal)
            from type in assembly.GetTypes()
            where !type.IsDefined(typeof(CompilerGeneratedAttribute), inherit: false)
            from field in type.GetFields(statics)
            where !field.IsLiteral && !field.IsDefined(typeof(SharedByAllGamesAttribute), inherit: false)
            let fault = FaultOf(field)
            where fault is not null
            select $"{type.FullName}.{field.Name}: {fault}";

        Assert.Empty(wrong);
    }

    private static string? FaultOf(FieldInfo field)
    {
        if (field.IsDefined(typeof(ThreadStaticAttribute), inherit: false))
            return field.DeclaringType!.ContainsGenericParameters ? "a generic type's static can't be emptied when its game ends" : null;
        if (!field.IsInitOnly)
            return "needs [ThreadStatic], on events and auto-properties [field: ThreadStatic]";
        return field.FieldType.IsGenericType && Changeable.Contains(field.FieldType.GetGenericTypeDefinition())
            ? "a collection that can change: use [ThreadStatic], a frozen collection or [SharedByAllGames]"
            : null;
    }
}
