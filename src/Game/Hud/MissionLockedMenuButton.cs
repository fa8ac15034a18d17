using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Hud.Badges;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Hud;

/// <summary>A button of the HUD: a coloured tile with a picture and a word. While its mission has not begun, a tap says so.</summary>
public sealed class MissionLockedMenuButton : TapButton
{
    public const string LockedClickHintTerm = "UnlockAtQuest";

    private int _unlockMissionId;

    public required Image Icon { get; set; }
    public required Label Caption { get; set; }

    public bool IsMissionLocked => !Interactable;

    public void SetMissionLock(bool isLocked, int missionId)
    {
        (Interactable, _unlockMissionId) = (!isLocked, missionId);
        foreach (var badge in Object.FindAll<RedDotNotificationBase>())
            badge.SetRedDotSuppressed(isLocked);
    }

    /// <summary>Lets a tap open a popup.</summary>
    public PopUpUIHandler Opens(string template, int layer = UILayers.Screens) =>
        Object.Add(new PopUpUIHandler { PopupPath = template, Index = layer, PreventDuplicatePopup = true });

    /// <param name="color">Such as 0x6FCB4E.</param>
    public static MissionLockedMenuButton Add(
        SceneObject parent, string name, string caption, Sprite? icon, uint color, float width = 144f, float height = 144f)
    {
        var tile = parent.AddChild(name, new Panel { Look = Tile(Color.Hex(color)) }).Sized(width, height);
        var picture = Kit.Icon(tile.Object, "Icon", icon, height * 0.6f).At(Spot.Top, 0f, -10f);
        var style = Letters.Caption with { Size = 31f, MinSize = 26f, Wrap = false };
        var word = Kit.Label(tile.Object, "Caption", caption, style, Palette.Cream, outline: 3.5f).Sized(width - 14f, 42f).At(Spot.Bottom, 0f, 13f);
        var button = tile.Object.Add(new MissionLockedMenuButton { TargetGraphic = tile, Icon = picture, Caption = word });
        button.OnRefused.Wire(button.ShowLockedHint);
        return button;
    }

    private void ShowLockedHint()
    {
        if (IsMissionLocked)
        {
            var reason = MainMissionSaveData.CurrentMissionId < _unlockMissionId ? LockedClickHintTerm : "UnlockAtShop";
            HintViewManager.PlayMessage(reason, _unlockMissionId);
        }
    }

    private static PanelLook Tile(Color color)
    {
        var body = Shade.Down(Color.Lerp(color, Color.White, 0.22f), Color.Lerp(color, Color.Black, 0.16f));
        return new PanelLook(body, Palette.Dark) { HasShadow = true, Glows = true, Lip = Color.Lerp(color, Color.Black, 0.5f) };
    }
}
