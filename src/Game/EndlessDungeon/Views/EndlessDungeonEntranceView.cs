using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.EndlessDungeon.Records;
using Velmoor.Game.EndlessDungeon.Runs;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.EndlessDungeon.Views;

/// <summary>The way into the dungeon: where the run starts, what it costs, and the chests that deeper levels bring.</summary>
public sealed class EndlessDungeonEntranceView : PopUpView
{
    private const string TemplateName = nameof(EndlessDungeonEntranceView);
    private const CurrencyType PremiumKey = CurrencyType.EndlessDungeonPremiumKey;

    private AreaData? _bindedAreaData;

    public required Label TitleText { get; init; }
    public required Label BodyText { get; init; }
    public required Label NormalKeyText { get; init; }
    public required Label NormalKeyRefreshTimeText { get; init; }
    public required Label PremiumKeyText { get; init; }
    public required KitButton EnterButton { get; init; }

    public static void Show(AreaData area, int popupLayer)
    {
        if (UIController.IsShowing(TemplateName)
            || UIController.PopupUI(Template.Named(TemplateName), popupLayer, fadeOtherUIs: true)?.Get<EndlessDungeonEntranceView>() is not { } view)
            return;

        FreeEntries.ReportMissingTimer();
        view._bindedAreaData = area;
        if (Terms.Find(area.Key + "_Name") is not null)
            LocalizedText.Write(view.TitleText, area.Key + "_Name");
    }

    protected override void OnActivated()
    {
        base.OnActivated();
        CurrencySaveData.OnAmountChanged += RefreshDescription;
        GameTimerManager.OnTicked += RefreshDescription;
        RefreshDescription();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        CurrencySaveData.OnAmountChanged -= RefreshDescription;
        GameTimerManager.OnTicked -= RefreshDescription;
    }

    private void RefreshDescription()
    {
        var (normal, premium) = (FreeEntries.Amount, Wallet.Amount(PremiumKey));
        var cost = Translate.T(normal > 0 ? "Leaderboard/Entrance_NormalKeyCost" : "Leaderboard/Entrance_PremiumKeyCost");
        BodyText.Text = Translate.T("Leaderboard/Entrance_Body", EndlessDungeonFeature.GetCheckpointStartLevel(), normal, premium, cost);
        (NormalKeyText.Text, PremiumKeyText.Text) = ($"{normal}", $"{premium}");
        NormalKeyRefreshTimeText.Text = FreeEntries.SecondsToRefill is { } seconds
            ? Translate.T("Leaderboard/Entrance_Refill", GameTimeUtlity.SecondToTimeSpanString(seconds))
            : Translate.T("Leaderboard/Entrance_Full");
        if (OpenRunSaveData.FindCutOff() is { } cutOff)
        {
            BodyText.Text = Translate.T("Leaderboard/Entrance_GoOnBody", cutOff.RunLevel);
            (EnterButton.Panel.Look, EnterButton.Note!.Text) = (Palette.Of(Meaning.Go), Translate.T("Leaderboard/Entrance_GoOn", cutOff.RunLevel));
            return;
        }

        EnterButton.Panel.Look = normal + premium > 0 ? Palette.Of(Meaning.Go) : Palette.Unusable;
        EnterButton.Note!.Text = (normal > 0 ? "EndlessDungeonNormalKey".AsSpriteTag() : CurrencyItem.GetSpriteTag(PremiumKey)) + " x 1";
    }

    private void EnterDungeon()
    {
        var cutOff = OpenRunSaveData.FindCutOff();
        if (_bindedAreaData is not { } dungeon || !(cutOff is not null || FreeEntries.Amount > 0 || Wallet.CheckPrice(PremiumKey, 1)))
            return;

        Audio.Play("places/Gate");
        UIController.CloseUIImmediately(Object);
        LevelManager.Instance!.BuildArea(dungeon, pay: () =>
        {
            if (cutOff is null)
                EndlessDungeonFeature.Tracker.Charge(new RunPrice());
            else
                EndlessDungeonFeature.Tracker.GoOnWith(cutOff);
        });
    }

    /// <returns>The labels for how many there are, and for the line below the name.</returns>
    private static (Label Amount, Label Note) AddKeys(Pane parent, string name, string icon, string title, string note)
    {
        var row = parent.ListRow(name, icon, title, note);
        return (row.Text("", name + "Text", Letters.Title with { Wrap = false }), row.Note!);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Leaderboard/EndlessDungeon_Title");
        SeasonTimeLeft.Add(window);
        var story = window.Row("Story", spacing: 24f);
        story.Icon("AreaView/LongShelves", 180f);
        var body = story.Text("", "BodyText").Flexible(width: 1f);
        EndlessDungeonPricePanel.Add(window);
        var keys = window.Column("Keys");
        var normal = AddKeys(keys, "NormalKey", "EndlessDungeonNormalKey", "Leaderboard/Entrance_FreeRuns", "");
        var premium = AddKeys(keys, "PremiumKey", "EndlessDungeonPremiumKey", "Leaderboard/Entrance_Keys", "Leaderboard/Entrance_KeysNote");
        var enter = window.Button("EnterButton", "Leaderboard/Entrance_Enter", Meaning.Go, note: "").Sized(height: 144f).Flexible(width: 1f);
        enter.Note!.Style = enter.Note.Style with { Size = 38f, Weight = 900 };
        var view = window.AsPopup(new EndlessDungeonEntranceView
        {
            PausesGame = false,
            TitleText = window.Title,
            BodyText = body,
            NormalKeyText = normal.Amount,
            NormalKeyRefreshTimeText = normal.Note,
            PremiumKeyText = premium.Amount,
            EnterButton = enter,
        });
        enter.OnClick.Wire(view.EnterDungeon);
    }
}
