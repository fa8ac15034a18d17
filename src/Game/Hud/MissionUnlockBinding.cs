using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Hud;

/// <summary>Keeps something of the HUD locked until a main mission has begun.</summary>
public sealed record MissionUnlockBinding(SceneObject Target, int UnlockMissionId = 4)
{
    private static readonly PanelLook CoverLook = new(0x463C5E, 0x322A48, 0x2A1C24) { Lip = Color.Hex(0x221B33), HasShine = false };
    private static readonly Color CoverInk = Color.Hex(0x9D94B8);

    /// <summary>Lies over the target while it is locked. Without one the target is hidden.</summary>
    public SceneObject? Blocker { get; init; }
    public Label? UnlockText { get; init; }

    /// <summary>Without it nothing announces the unlock.</summary>
    public Image? UnlockPopupIconSource { get; init; }
    public string UnlockPopupTitleTermKey { get; init; } = "";

    /// <summary>The button appears with its mission, and is announced.</summary>
    public static MissionUnlockBinding Hiding(MissionLockedMenuButton button, int missionId, string title) =>
        new(button.Object, missionId) { UnlockPopupIconSource = button.Icon, UnlockPopupTitleTermKey = title };

    /// <summary>The button stands under a padlock until its mission, which shows what is to come, and is announced.</summary>
    public static MissionUnlockBinding Covering(MissionLockedMenuButton button, int missionId, string title)
    {
        var caption = $"Hud/{button.Object.Name}";
        var cover = button.Object.AddChild("Locked", new Panel { Look = CoverLook, CatchesPointer = false }).Object;
        Kit.Icon(cover, "Function", button.Icon.Sprite, 63f).At(Spot.Top, 0f, -12f).Color = CoverInk;
        Kit.Icon(cover, "Lock", "Lock", 33f).At(Spot.TopRight, -9f, -9f).Color = Palette.Gold;
        var style = Letters.Caption with { Size = 28f, Wrap = false };
        Kit.Label(cover, "Name", caption, style, Palette.Cream.WithAlpha(0.85f)).Between(0f, 0.3f, 1f, 0.52f);
        var text = Kit.Label(cover, "Text", "", style with { Size = 26f }, CoverInk).Between(0f, 0.1f, 1f, 0.31f);
        return Hiding(button, missionId, title) with { Blocker = cover, UnlockText = text };
    }

    internal void ApplyMissionLock(bool isLocked)
    {
        if (Blocker is null)
        {
            Target.Active = !isLocked;
            return;
        }

        Blocker.Active = isLocked;
        UnlockText?.Text = Translate.T("MenuButtonTitle_UnlockAtQuest", UnlockMissionId);
        Target.FindChild(Badges.MenuBadges.Name)?.Active = !isLocked;
        if (Target.Find<MissionLockedMenuButton>() is { } button)
            button.SetMissionLock(isLocked, UnlockMissionId);
        else
            Target.Find<Button>()?.Interactable = !isLocked;
    }
}
