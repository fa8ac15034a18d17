using Velmoor.Engine.Ui;

namespace Velmoor.Game.Items.FlyOuts;

/// <summary>Makes counters the places that rewards fly to, while it is in play.</summary>
public sealed class CoinBurstTargetRegistry : Component
{
    public List<TargetEntry> Targets { get; set; } = [];

    protected override void OnActivated() => Register();

    protected override void OnStarted() => Register();

    protected override void OnDeactivated()
    {
        foreach (var (id, target) in Targets)
            CoinBurstController.Instance?.UnregisterBurstDestination(id, target);
    }

    /// <summary>Lets rewards fly to a thing of a screen.</summary>
    public static void Add(SceneObject target, params CoinBurstDestinationId[] ids) =>
        target.Add(new CoinBurstTargetRegistry { Targets = [.. ids.Select(id => new TargetEntry(id, Box.Of(target)))] });

    private void Register()
    {
        foreach (var (id, target) in Targets)
            CoinBurstController.Instance?.RegisterBurstDestination(id, target);
    }

    public sealed record TargetEntry(CoinBurstDestinationId Id, Box Target);
}
