using Velmoor.Engine.Ui;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>An upgrade that a plain button buys, and that keeps its look.</summary>
public sealed class SkillTreeCard : UpgradeCardBase
{
    public required Button Button { get; init; }

    protected override void OnStarted() => Button.OnClick.Add(AddPoint);

    public override void SetToAvailable() { }

    public override void SetToUnAvailable() { }
}
