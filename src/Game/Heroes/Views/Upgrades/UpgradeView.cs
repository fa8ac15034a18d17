using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views.Upgrades;

/// <summary>Sells better stats for gold, beside the leader and his figures.</summary>
public sealed class UpgradeView : PopUpView
{
    [KeyOf(typeof(UpgradeData))] private const string Attack = "Attack";

    [field: ThreadStatic]
    public static event Action? OnUpgradeViewClosed;

    /// <summary>Comes after <see cref="OnUpgradeViewClosed"/>, when the hero has taken the upgrades over.</summary>
    [field: ThreadStatic]
    public static event Action? OnCloseView;

    public required List<UpgradeCard_Currency> UpgradeCards { get; init; }
    public required HeroScreenSpaceView HeroScreenSpaceView { get; init; }
    public required StatsView StatsView { get; init; }
    public required UpgradeAttackLesson Lesson { get; init; }

    protected override void OnActivated()
    {
        base.OnActivated();
        GameAnalyticEventHandler.SendDesignEvent("FirstOpenUpgradeView");
        UpgradeCardBase.OnUpgradeCardPointAllocated += HandleUpgradeCardPointAllocated;
        CurrencySaveData.OnAmountChanged += RefreshView;
        PartyManager.OnHeroBuilt += RefreshView;
        HeroPlayer.OnEquipmentRefreshed += RefreshView;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        RefreshView();
    }

    protected override void OnDeactivated()
    {
        base.OnDeactivated();
        GameAnalyticEventHandler.SendDesignEvent("FirstCloseUpgradeView");
        UpgradeCardBase.OnUpgradeCardPointAllocated -= HandleUpgradeCardPointAllocated;
        CurrencySaveData.OnAmountChanged -= RefreshView;
        PartyManager.OnHeroBuilt -= RefreshView;
        HeroPlayer.OnEquipmentRefreshed -= RefreshView;
    }

    public override void CloseView()
    {
        Lesson.HandleClose();
        base.CloseView();
        OnUpgradeViewClosed?.Invoke();
        OnCloseView?.Invoke();
    }

    public void RefreshView()
    {
        HeroScreenSpaceView.SetView(PartySaveData.LeaderID);
        StatsView.RefreshView();
        UpgradeCards.ForEach(static card => card.Bind());
    }

    private void HandleUpgradeCardPointAllocated(UpgradeData row) => StatsView.AnimateStatChange(row.StatTag);

    [Template(nameof(UpgradeView))]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Hud/Title_Upgrades");
        Kit.AsHighAsContent(window.Box, 1020f);
        var (first, second) = window.Halves();
        var top = first.Column("Top", spacing: 18f).Fill();
        top.Object.Get<ColumnLayout>().RowFrom = 920f; // a half is narrower
        var hero = HeroScreenSpaceView.Add(top, 390f, 420f).Flexible(width: 0f, height: 1f);
        PlayerLevelBar.Add(hero.Object, 354f).At(Spot.Bottom, 0f, -15f);
        var stats = StatsView.Add(top).Flexible(height: 0f);
        var grid = second.Grid("Upgrades", columns: 2);
        var rows = ShippedTables.RowsOf<UpgradeData>(nameof(UpgradeData)).Where(static row => row.Available).ToList();
        var cards = rows.ConvertAll(row => UpgradeCard_Currency.Add(grid, row.ID));
        var attackCard = cards[rows.FindIndex(static row => row.Key == Attack)];
        var lesson = root.Add(new UpgradeAttackLesson { AttackCard = attackCard, CloseButton = window.Close });
        window.AsPopup(new UpgradeView { UpgradeCards = cards, HeroScreenSpaceView = hero, StatsView = stats, Lesson = lesson });
    }
}
