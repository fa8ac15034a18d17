using System.Collections.Concurrent;
using System.Reflection;

namespace Velmoor.Engine.Scenes;

/// <summary>Puts a component's hooks before (negative) or after (positive) the others of a round.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class HookOrderAttribute(int order) : Attribute
{
    public int Order { get; } = order;
}

/// <summary>The hooks that are only called on types which override them. Names are those of the methods.</summary>
[Flags]
internal enum Hook
{
    None = 0,
    Started = 1 << 0,
    PhysicsStep = 1 << 1,
    FrameUpdate = 1 << 2,
    LateFrameUpdate = 1 << 3,
    OverlapBegin = 1 << 4,
    OverlapStay = 1 << 5,
    OverlapEnd = 1 << 6,
    ContactBegin = 1 << 7,
    ContactEnd = 1 << 8,
    PointerDown = 1 << 9,
    PointerUp = 1 << 10,
    PointerClick = 1 << 11,
    PointerEnter = 1 << 12,
    PointerLeave = 1 << 13,
    DragBegin = 1 << 14,
    DragMove = 1 << 15,
    DragEnd = 1 << 16,
    ScrollWheel = 1 << 17,
    ParentChanged = 1 << 18,
    ChildrenChanged = 1 << 19,
    AppPause = 1 << 20,
    AppFocus = 1 << 21,
    AppQuit = 1 << 22,

    EveryRound = Started | PhysicsStep | FrameUpdate | LateFrameUpdate,
}

/// <summary>Which hooks a component type overrides, found once for each type.</summary>
internal sealed class HookSet
{
    [SharedByAllGames] private static readonly ConcurrentDictionary<Type, HookSet> Known = new();

    private readonly Hook _overridden;

    public int Order { get; }

    private HookSet(Type type)
    {
        Order = type.GetCustomAttribute<HookOrderAttribute>()?.Order ?? 0;
        foreach (var hook in Enum.GetValues<Hook>())
        {
            var method = type.GetMethod("On" + hook, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public);
            if (method is not null && method.DeclaringType != typeof(Component))
                _overridden |= hook;
        }
    }

    public static HookSet Of(Type type) => Known.GetOrAdd(type, static type => new HookSet(type));

    public bool HasAny(Hook hooks) => (_overridden & hooks) != 0;
}
