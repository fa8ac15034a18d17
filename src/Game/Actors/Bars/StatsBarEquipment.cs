using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Actors.Bars;

/// <summary>The cooldown of a piece, over the piece.</summary>
public sealed class StatsBarEquipment : ScreenSpaceUIElement
{
    public required Image CooldownFill { get; init; }

    public void SetFillBar(float amount) => CooldownFill.Fill = CooldownFill.Fill with { Amount = amount };
}
