using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Items;
using Velmoor.Game.Shop.Buffs;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Actors.Bars;

/// <summary>A foe's bar. In place of health and attack in figures it tells what the foe is worth.</summary>
public class StatsBar_Enemy : StatsBarBase
{
    protected static readonly Color Red = Color.Hex(0xE5412F);

    private const int MostWithGold = 3; // in a larger pack the figures would hide the hero

    [ThreadStatic] private static int _wounded;

    private int _gold;
    private int? _shownGold = -1;

    public required Label GoldEarnText { get; init; }

    protected virtual bool ShowsGold => _wounded <= MostWithGold;

    protected override void OnActivated()
    {
        Body.HealthText.Object.Active = Body.Attack.Object.Active = false;
        RefreshGoldEarnText();
    }

    public void SetGoldEarnText(int amount)
    {
        _gold = amount;
        RefreshGoldEarnText();
    }

    protected static Label AddGold(BarBody body, float size) =>
        BarBody.AddText(body.Object, "Gold", size, TextAlign.Center, Palette.Gold).Sized(200f, size + 4f);

    /// <summary>One listener for all bars: taking one of hundreds off an event copies all the others.</summary>
    [AtStart]
    private static void FollowGoldBonus() => TimeLimitedBuffManager.Changed += RefreshAllGold;

    private static void RefreshAllGold()
    {
        foreach (var bar in Scene.FindAll<StatsBar_Enemy>())
            bar.RefreshGoldEarnText();
    }

    private static void CountWounded(int change)
    {
        var wereFew = _wounded <= MostWithGold;
        _wounded += change;
        if (wereFew != _wounded <= MostWithGold)
            RefreshAllGold();
    }

    private void RefreshGoldEarnText()
    {
        int? gold = !ShowsGold || Actor is Enemy { ShowGoldInStatsBar: false } ? null : TimeLimitedBuffManager.WithGoldBonus(_gold);
        if (gold == _shownGold)
            return;

        _shownGold = gold;
        GoldEarnText.Text = gold is null ? "" : $"{CurrencyItem.GoldTag}{gold}";
    }

    [Template("StatsBar_Enemy")]
    private static void Build(SceneObject root)
    {
        var body = BarBody.Add(root, 104f, 20f, Red, letters: 26f);
        body.Level.Object.Active = false; // its camp tells it, and counts from another number
        var gold = AddGold(body, 26f).At(Spot.Top, 0f, 31f);
        root.Add(new StatsBar_Enemy { Body = body, GoldEarnText = gold });
        Follow(root, body, gold);
    }

    [Template("StatsBar_Elite")]
    private static void BuildForElite(SceneObject root)
    {
        var body = BarBody.Add(root, 200f, 28f, Color.Hex(0xF08A24), letters: 26f);
        var gold = AddGold(body, 26f).At(Spot.Right, 206f);
        gold.Style = gold.Style with { Align = TextAlign.Start };
        root.Add(new StatsBar_Enemy { Body = body, GoldEarnText = gold, ShowName = true });
        Follow(root, body, gold);
    }

    private static void Follow(SceneObject root, BarBody body, Label gold)
    {
        body.Object.Add<Wound>();
        root.Add(new FoeBarFollower { Gold = gold, Bar = body.Object.Add(new CanvasGroup()), UiLayer = ScreenSpaceLayers.Bars });
    }

    [Template("AlertIndicator")]
    private static void BuildAlert(SceneObject root)
    {
        Box.Of(root).Sized(60f, 80f).At(Spot.Top, 0f, 110f);
        BarBody.AddText(root, "Mark", 76f, color: Color.Hex(0xFFD24A)).Text = "!";
        root.Add<Pop>();
    }

    /// <summary>Counts its foe while the bar is seen, which is from the first wound on.</summary>
    private sealed class Wound : Component
    {
        protected override void OnActivated() => CountWounded(1);

        protected override void OnDeactivated() => CountWounded(-1);
    }

    private sealed class Pop : Component
    {
        protected override void OnActivated() =>
            Tween.Value(0.2f, 1f, 0.2f, size => Transform.LocalScale = new Vector3(size)).With(Ease.OutBack).On(this);
    }
}
