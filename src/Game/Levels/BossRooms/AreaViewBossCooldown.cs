/*
 * Shows on a map icon what state a boss room is in, for the tier, act and area last given to
 * SetView. Add builds the badge and attaches the component to the icon; with no view set, a
 * refresh hides the badge. SetView refreshes at once, and the frame update repeats that about
 * every quarter second, so the countdown moves without further calls.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.BossRooms;

/// <summary>A badge on an icon of the map: whether a boss is in, how long it still rests, or which quest opens its room.</summary>
public sealed class AreaViewBossCooldown : Component
{
    private const string BossAvailableTerm = "AreaView_BossAvailable";
    private const float CooldownWidth = 196f;
    private const float RefreshSeconds = 0.25f;

    private (int Tier, int Act, string AreaKey)? _view;
    private float _nextRefresh;

    public required string BossRoomAreaKey { get; init; }
    public required Panel BadgeRoot { get; init; }
    public required Label TimerText { get; init; }

    protected override void OnFrameUpdate()
    {
        if (Time.UnscaledNow >= _nextRefresh)
            Refresh();
    }

    public void SetView(int tier, int act, string areaKey)
    {
        _view = (tier, act, areaKey);
        Refresh();
    }

    public void Refresh()
    {
        _nextRefresh = Time.UnscaledNow + RefreshSeconds;
        BadgeRoot.Object.Active = _view is not null;
        if (_view is not var (tier, act, areaKey))
            return;

        // Having either the shown area or the boss room itself in the save is enough; with
        // neither, the cooldown is not looked up and counts as 0.
        var isDiscovered = LevelSaveData.HaveArea(tier, act, areaKey) || LevelSaveData.HaveArea(tier, act, BossRoomAreaKey);
        var remaining = isDiscovered ? BossRoomCooldown.GetRemainingSeconds(BossRoomAreaKey, tier) : 0;
        // A quest lock outranks a cooldown: with no quest pending and 125 seconds left the text is
        // 2m5s, and at 0 it is the available term.
        TimerText.Text = ClosedPlaces.FindQuestBefore(BossRoomAreaKey, tier) is { } quest ? Translate.T("MenuButtonTitle_UnlockAtQuest", quest)
            : remaining > 0 ? BossRoomCooldown.FormatTime(remaining)
            : Translate.T(BossAvailableTerm);
    }

    internal static void Add(SceneObject icon, string bossRoomAreaKey)
    {
        var badge = icon.AddChild("BossBadge", new Panel { Look = Palette.Banner with { Radius = 24f, EdgeWidth = 4f }, CatchesPointer = false })
            .Sized(CooldownWidth, 48f).At(Spot.Bottom, 0f, -96f);
        var text = Kit.Label(badge.Object, "Text", "", Letters.Caption with { Size = 28f }, Palette.Cream, outline: 3f);
        // Sits on the icon, not the badge, so hiding the badge leaves this component active.
        icon.Add(new AreaViewBossCooldown { BossRoomAreaKey = bossRoomAreaKey, BadgeRoot = badge, TimerText = text });
    }
}
