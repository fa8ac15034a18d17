using Velmoor.Engine.Areas;

namespace Velmoor.Game.Actors.Views;

/// <summary>Keeps a shadow on the ground under something that flies or jumps.</summary>
public sealed class ShadowOffset : Component
{
    public Transform? Root { get; set; }

    protected override void OnLateFrameUpdate()
    {
        if (Root is not null)
            Transform.Position = Slopes.Raise(Root.Position with { Y = 0.1f });
    }
}
