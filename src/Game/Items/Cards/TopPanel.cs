/*
 * Builds the row of stamina, gem and gold counters, and registers each one as a target for flying
 * rewards. Stamina gets a tap that explains it and a refill timer, while gold gets the rate of
 * recent pickups. Both of these write into labels from AddLineBelow, which start out empty and are
 * filled by the component that receives them.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Items.Inventory;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.Cards;

/// <summary>The counters at the upper right corner of the window, to which rewards fly.</summary>
internal static class TopPanel
{
    [Template("TopPanel")]
    private static void Build(SceneObject root)
    {
        Box.Of(root).CoversWindow = true;
        var row = HudLayout.Counters.Put(root.AddChild("Counters", new RowLayout { Spacing = 15f }).Sized(height: 66f)).Object;
        var stamina = CurrencyView.Add(row, CurrencyType.Stamina, 198f).Object;
        CoinBurstTargetRegistry.Add(stamina, CoinBurstDestinationId.Stamina);
        // The button reuses the panel that the counter already has as its graphic, so the counter
        // has to be built first.
        stamina.Add(new TapButton { TargetGraphic = stamina.Get<Panel>() }).OnClick.Add(ExplainStamina);
        stamina.Add(new CurrencyRefillController { KEY = "StaminaRefill", TimerText = AddLineBelow(stamina, "Refill", Palette.Cream) });
        CoinBurstTargetRegistry.Add(CurrencyView.Add(row, CurrencyType.Gem, 204f, leadsToShop: true).Object, CoinBurstDestinationId.Gems);
        var counter = CurrencyView.Add(row, CurrencyType.Gold, 246f, leadsToShop: true);
        counter.WaitsForCoins = true;
        var gold = counter.Object;
        CoinBurstTargetRegistry.Add(gold, CoinBurstDestinationId.Gold);
        gold.Add(new GoldEarnPerSeconds { GoldPerSecText = AddLineBelow(gold, "Rate", Palette.Gold) });
    }

    /// <summary>It is the one currency that the bag doesn't list.</summary>
    private static void ExplainStamina() => ItemInfoView.Show(CurrencyType.Stamina, Wallet.Amount(CurrencyType.Stamina));

    /// <summary>
    /// The line is a child of the counter, so it moves and hides with it. Its offset of -36 matches
    /// its height of 36; change both together.
    /// </summary>
    private static Label AddLineBelow(SceneObject counter, string name, Color color)
    {
        var style = Letters.Small with { Weight = 900, Align = TextAlign.Right, Wrap = false };
        var line = Kit.Label(counter, name, "", style, color, outline: 3f).Sized(177f, 36f).At(Spot.BottomRight, -57f, -36f); // left of the dot on the button below
        // Lets taps through, since the line reaches outside its counter.
        line.CatchesPointer = false;
        line.Object.Add<HudPiece>();
        return line;
    }
}
