/*
 * Shows a window with an area's name and rules, and trades one key for the way in. Build makes the
 * window and wires its button to Enter; Bind must supply the area, because Enter does nothing
 * without one. Enter only checks the price: the key is taken by a callback that LevelManager runs
 * once it commits to the new area.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Purchases;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Levels.KeyDungeon;

/// <summary>Offers the way into one area for a key, with the area's rules.</summary>
public sealed class KeyDungeonEntranceView : PopUpView
{
    private const CurrencyType Key = CurrencyType.EndlessDungeonPremiumKey;
    private const int Price = 1;
    private const int RuleCount = 4;

    private AreaData? _area;

    public required Label TitleText { get; init; }
    public required List<Label> RuleTexts { get; init; }
    public required PurchaseButton PurchaseButton { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        PurchaseButton.SetCost(Key, Price, showCost: true);
    }

    public void Bind(AreaData areaData)
    {
        _area = areaData;
        TitleText.Text = Terms.Find(areaData.Key + "_Name") ?? areaData.Key;
        foreach (var (index, label) in RuleTexts.Index())
        {
            // Labels count from 0 but terms from 1, so the first label of Area0 looks up
            // Area0_Rule_1. A label whose term is missing or blank is hidden, so an area may have
            // fewer rules than labels.
            var rule = Terms.Find($"{areaData.Key}_Rule_{index + 1}");
            label.Object.Active = !string.IsNullOrWhiteSpace(rule);
            label.Text = "<sprite name=\"QuestIcon\">" + rule;
        }
    }

    private void Enter()
    {
        if (_area is null || LevelManager.Instance is not { } level)
            return;

        // A closed area is refused before the price is checked, and the window stays open.
        if (ClosedPlaces.FindReason(_area.Key, level.CurrentTier) is { } reason)
        {
            HintViewManager.PlayRawMessage(reason);
        }
        else if (Wallet.CheckPrice(Key, Price))
        {
            CloseView();
            level.BuildArea(_area, pay: static () => Wallet.Take(Key, Price));
        }
    }

    [Template(nameof(KeyDungeonEntranceView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "");
        var view = window.AsPopup(new KeyDungeonEntranceView
        {
            TitleText = window.Title,
            RuleTexts = [.. Enumerable.Range(1, RuleCount).Select(number => window.Text("", $"Rule{number}"))],
            PurchaseButton = window.Row("Buttons").PriceButton("Enter", "KeyDungeon/Enter"),
        });
        view.PurchaseButton.OnClick.Wire(view.Enter);
    }
}
