/*
 * Turns what a caller tells it about a pack into pictures: the count of kills, the ring, the eye
 * and the reward. Build hides the eye, the reward and the count until a setter has something to
 * show, while the disc with its ring stays visible. The one state it keeps for itself is whether
 * the pack is alerted: SetToAlert sets it and SetToIdleColor clears it, so a caller may repeat
 * either without playing the alert again.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Missions.Tutorial;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props.Labels;

/// <summary>Over a camp: its level in a ring that fills until the pack is back, and an eye that fills as the pack takes notice.</summary>
public sealed class MapPropLabel_EnemySpawnPoint : MapPropLabel
{
    private static readonly Color EyeFillColor = Color.Hex(0xFFD24A);
    private static readonly Color EyeAlertColor = Color.Hex(0xF2564A);

    private bool _isAlerted;

    public required Image EyeBase { get; init; }
    public required Image FillEye { get; init; }
    public required Label LevelText { get; init; }
    public required Image FillRing { get; init; }
    public required Image RewardItemIcon { get; init; }

    public void SetProgressText(int killedEnemyCount, int generatedEnemyCount)
    {
        // A pack of none has no count to show, so 0 hides the text instead of reading "0/0".
        if (generatedEnemyCount < 1)
        {
            ClearProgressText();
            return;
        }

        LabelText.Object.Active = true;
        // Kills are held within the size of the pack: 6 of 5 reads "5/5", and -1 of 5 reads "0/5".
        LabelText.Text = $"{Math.Clamp(killedEnemyCount, 0, generatedEnemyCount)}/{generatedEnemyCount}";
    }

    public void ClearProgressText()
    {
        LabelText.Object.Active = false;
        LabelText.Text = "";
    }

    public void SetRewardItemIcon(Sprite? icon)
    {
        RewardItemIcon.Sprite = icon;
        RewardItemIcon.Object.Active = icon is not null;
    }

    public void SetFillRing(float amount) => FillRing.Fill = FillRing.Fill with { Amount = amount };
    public void SetFillEye(float amount) => FillEye.Fill = FillEye.Fill with { Amount = amount };

    public void SetEyeVisible(bool isVisible)
    {
        // Only the step from hidden to shown asks for the explanation, so repeated calls with true
        // ask once.
        if (isVisible && !EyeBase.Object.Active)
            FirstSight.Explain("Eye");
        EyeBase.Object.Active = isVisible;
    }

    public void SetToAlert()
    {
        if (_isAlerted)
            return;

        _isAlerted = true;
        FillEye.Color = EyeAlertColor;
        // A punch may still be running if the pack calmed down and was alerted again within half a
        // second. It is brought to its end first, so that the new one starts from the eye's
        // resting scale.
        Tween.CompleteAll(EyeBase.Transform);
        EyeBase.Transform.PunchScale(new Vector3(0.6f, 0.6f, 0f), 0.5f, swings: 6);
    }

    public void SetToIdleColor()
    {
        _isAlerted = false;
        FillEye.Color = EyeFillColor;
    }

    [Template("MapPropLabel_EnemySpawnPoint")]
    internal static void Build(SceneObject root)
    {
        var eye = Kit.Icon(AsColumn(root), "Eye", "Eye", 72f);
        eye.Color = Palette.Dark.WithAlpha(0.7f);
        var fill = eye.Object.AddChild("Fill", new Image { Sprite = "Eye", Color = EyeFillColor, Fill = new Fill(0f, FillSide.Bottom) });
        var reward = Kit.Icon(root, "RewardItemIcon", null, 60f);
        var progress = AddText(root);
        eye.Object.Active = reward.Object.Active = progress.Object.Active = false;

        var disc = root.AddChild("Level", new Image { Sprite = new PanelSprite(39f), Color = Palette.Dark.WithAlpha(0.55f) })
            .Sized(78f, 78f).Object;
        var ring = disc.AddChild("Ring", new Image { Sprite = new PanelSprite(39f, Line: 8f), Color = Palette.Gold });
        ring.Fill = new Fill(0f, FillSide.Top, IsRound: true);
        root.Add(new MapPropLabel_EnemySpawnPoint
        {
            LabelText = progress,
            EyeBase = eye,
            FillEye = fill,
            LevelText = AddText(disc, size: 34f),
            FillRing = ring,
            RewardItemIcon = reward,
            Offset = Vector3.UnitY * 2.2f,
        });
    }
}
