/*
 * A button that sums up the state of one or several buffs: pale or full icons, a sign while
 * something is off, and the shortest time left. Add builds it in one of two forms, chosen by
 * EnemyRespawn, which also decides what Press opens and which Applied events it answers. While
 * active it redraws on each Changed event of TimeLimitedBuffManager and keeps no state of its own
 * about the buffs.
 */
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Buffs;

/// <summary>A HUD button with a picture for each of its buffs. It opens the three usual ones, or asks about the respawn buff.</summary>
public sealed class TimeLimitedBuffMenuButton : Component
{
    private static readonly Color NotApplied = Color.White.WithAlpha(0.4f);

    public required bool EnemyRespawn { get; init; }
    public required Button Button { get; init; }
    public required List<BuffIcon> Icons { get; init; }

    /// <summary>The sign that a show starts what is off.</summary>
    public required SceneObject Notification { get; init; }

    public required Label Title { get; init; }
    public required Label TimeText { get; init; }
    public required ParticleSystem AppliedParticles { get; init; }

    protected override void OnActivated()
    {
        TimeLimitedBuffManager.Changed += Refresh;
        TimeLimitedBuffManager.Applied += PlayAppliedEffect;
        // Draws at once, so that it does not show old values until the next Changed event.
        Refresh();
    }

    protected override void OnDeactivated()
    {
        TimeLimitedBuffManager.Changed -= Refresh;
        TimeLimitedBuffManager.Applied -= PlayAppliedEffect;
    }

    public static TimeLimitedBuffMenuButton Add(SceneObject parent, bool enemyRespawn)
    {
        // The icons are made from this list, and Refresh goes only by the icons, so it decides
        // which buffs the button reports on.
        TimeLimitedBuffEffect[] effects = enemyRespawn ? [TimeLimitedBuffEffect.EnemyRespawnTimeReduction] : TimeLimitedBuffManager.StandardEffects;
        var tile = parent.AddChild(enemyRespawn ? "RespawnBuff" : "Blessings", new Panel { Look = Palette.Chip with { HasShadow = true } });
        var thing = tile.Sized(enemyRespawn ? 156f : 186f, 114f).Object;
        var row = thing.AddChild("Icons", new RowLayout { Spacing = 3f, Alignment = Spot.Center }).Between(0f, 0.4f, 1f, 0.95f).Object;
        var size = enemyRespawn ? 48f : 41f;
        var icons = effects.Select(effect => new BuffIcon(effect, Kit.Icon(row, $"{effect}", TimeLimitedBuffPanel.IconOf(effect), size)))
            .ToList();
        var style = Letters.Caption with { Size = 28f, Wrap = false };
        // Title and time are given the same area of the tile, so Refresh must never show both.
        var menuButton = thing.Add(new TimeLimitedBuffMenuButton
        {
            EnemyRespawn = enemyRespawn,
            Button = thing.Add(new TapButton { TargetGraphic = tile }),
            Icons = icons,
            Title = Kit.Label(thing, "Title", enemyRespawn ? "Shop/FasterFoes" : "Shop/Buffs", style, Palette.Cream, outline: 3f)
                .Between(0f, 0.06f, 1f, 0.42f),
            TimeText = Kit.Label(thing, "Time", "", style, Palette.Gold, outline: 3f).Between(0f, 0.06f, 1f, 0.42f),
            Notification = Kit.Icon(row, "Notification", "Ad", size - 3f).Object,
            AppliedParticles = MissionSparks.Add(thing, playsAtOnce: false),
        });
        // Press is a method of the finished component, so it can be wired only after that has been
        // made.
        menuButton.Button.OnClick.Wire(menuButton.Press);
        return menuButton;
    }

    public void RequestEnemyRespawnBuff() => TimeLimitedBuffView.Open(TimeLimitedBuffView.RespawnTemplateName);

    private void Press()
    {
        if (EnemyRespawn)
            RequestEnemyRespawnBuff();
        else
            TimeLimitedBuffView.Open();
    }

    private void Refresh()
    {
        var buffs = TimeLimitedBuffManager.Instance;
        // An earliest of 0 stands for "none is running". With 0, 90 and 40 seconds left it ends as
        // 40 and isAnyOff as true, so the sign and the time show together.
        var (earliest, isAnyOff) = (0L, false);
        foreach (var (effect, icon) in Icons)
        {
            // Without a manager each buff counts as off.
            var seconds = buffs?.RemainingSeconds(effect) ?? 0;
            icon.Color = seconds > 0 ? Color.White : NotApplied;
            isAnyOff |= seconds < 1;
            if (seconds > 0 && (earliest == 0 || seconds < earliest))
                earliest = seconds;
        }

        Notification.Active = isAnyOff;
        // The usual button only opens a screen and stays usable. The respawn one is off while its
        // buff runs, while a request is under way, and until the manager is ready.
        Button.Interactable = !EnemyRespawn || buffs?.CanRequest(TimeLimitedBuffEffect.EnemyRespawnTimeReduction) == true;
        (Title.Object.Active, TimeText.Object.Active) = (earliest == 0, earliest > 0);
        // The text is hidden at 0, so it is left as it was.
        if (earliest > 0)
            TimeText.Text = GameTimeUtlity.SecondToTimeSpanString(earliest);
    }

    private void PlayAppliedEffect(TimeLimitedBuffEffect effect)
    {
        // True when just one of the two concerns respawning. Each form thus plays only for its own
        // buffs: the gold bonus sparks on the usual button and not on the respawn one.
        if (EnemyRespawn != (effect == TimeLimitedBuffEffect.EnemyRespawnTimeReduction))
            return;
        AppliedParticles.Play();
        Audio.Play("interface/Upgrade");
    }

    /// <summary>The picture of a buff, which is pale while that does not run.</summary>
    public sealed record BuffIcon(TimeLimitedBuffEffect Effect, Image Icon);
}
