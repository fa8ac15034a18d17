/*
 * Shows one affix line of a rune and, at the reforge, the button that locks or unlocks it. Add
 * builds the row and wires both lock buttons to one callback; Bind then stores the affix and that
 * callback and puts the line at rest. During a reroll the owner hides or disables the controls and
 * feeds SetRerollAnimationFrame a progress from 0 to 1. The same method draws the resting state,
 * since Bind calls it with 1. It also puts the shine out, so PlayHighestRarityShine has to come
 * after the last frame or Bind.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Catalog;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Gear;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>One line of a rune: an affix in the colour of its rarity, and at the reforge its lock.</summary>
public sealed class CoreRuneHandmadeAffixSlot : Component
{
    private const float SweepSeconds = 0.72f;
    private const float PauseSeconds = 0.85f;

    private AffixSave? _affix;
    private Action? _onLockChanged;
    private float _shineSince;

    public required Label AffixText { get; init; }
    public required Image RarityIcon { get; init; }
    public required Image Shine { get; init; }
    public required KitButton LockButton { get; init; }
    public required KitButton UnlockButton { get; init; }

    /// <summary>
    /// A null affix fails the comparison and gets white, as does an affix of another type than
    /// Explicit.
    /// </summary>
    public static Color GetTextColor(AffixSave? affix) =>
        affix?.AffixSaveType == AffixSaveType.Explicit ? CoreRuneDisplayText.GetRarityColor(affix) : Color.White;

    /// <param name="onLockChanged">Null for a line without a lock.</param>
    public void Bind(AffixSave? affix, Action? onLockChanged = null)
    {
        (_affix, _onLockChanged) = (affix, onLockChanged);
        Box.Of(Object).MinHeight = onLockChanged is null ? 60f : 90f; // the line keeps its height while its lock is hidden
        ResetRerollAnimationPresentation();
    }

    public void SetControlsInteractable(bool isInteractable) => LockButton.Interactable = UnlockButton.Interactable = isInteractable;

    public void SetLockControlVisible(bool isVisible)
    {
        // A line bound without a callback shows neither button, whatever the caller asks.
        // Otherwise the affix's isLocked picks one of the two, so they are not seen together; a
        // null affix matches neither pattern and hides both.
        var hasLock = isVisible && _onLockChanged is not null;
        LockButton.Object.Active = hasLock && _affix is { isLocked: false };
        UnlockButton.Object.Active = hasLock && _affix is { isLocked: true };
    }

    /// <summary>A text that rolls in; at 1 it is at rest.</summary>
    public void SetRerollAnimationFrame(string text, Color color, float progress)
    {
        // Cubic ease-out, quick at first and slow at the end. At progress 0.5 it gives 1 - 0.125 =
        // 0.875, so the alpha is already about 0.92.
        var eased = 1f - MathF.Pow(1f - progress, 3f);
        (AffixText.Text, AffixText.Color, RarityIcon.Color) = (text, color, color);
        AffixText.Get<CanvasGroup>().Alpha = 0.35f + 0.65f * eased;
        // The width swells by up to 6% at half way and returns to 1, while the height grows from
        // 0.72 to 1.
        AffixText.Transform.LocalScale = new Vector3(1f + 0.06f * MathF.Sin(progress * MathF.PI), 0.72f + 0.28f * eased, 1f);
        Shine.Object.Active = false;
    }

    public void PlayHighestRarityShine(AffixSave affix)
    {
        Shine.Object.Active = CoreRuneContentCatalog.GetSupportAffixRarity(affix) == CoreRuneRarity.Legendary;
        _shineSince = Time.UnscaledNow;
    }

    protected override void OnFrameUpdate()
    {
        if (!Shine.Object.Active)
            return;

        // One cycle lasts 0.72 + 0.85 = 1.57 seconds. At 0.36 seconds the way is 0.5; from 0.72 on
        // it is held at 1 until the cycle starts again.
        var way = MathF.Min(1f, (Time.UnscaledNow - _shineSince) % (SweepSeconds + PauseSeconds) / SweepSeconds);
        Shine.Box.AnchoredPosition = new Vector2(Curves.SmoothStep(way) * AffixText.Box.Width, 0f);
        // The sine is brightest in mid-sweep, with an alpha of 150, and falls to 0 at both ends,
        // so the glow is invisible during the pause.
        Shine.Color = Color.Hex(0xFFFFFF, (byte)(150f * MathF.Abs(MathF.Sin(way * MathF.PI))));
    }

    private void ResetRerollAnimationPresentation()
    {
        SetRerollAnimationFrame(CoreRuneHandmadeUI.FormatAffix(_affix), GetTextColor(_affix), progress: 1f);
        SetLockControlVisible(true);
        SetControlsInteractable(true);
    }

    /// <summary>
    /// The affix is not changed here; the owner of the callback has to do that and bind the line
    /// again.
    /// </summary>
    private void ToggleLock() => _onLockChanged?.Invoke();

    internal static CoreRuneHandmadeAffixSlot Add(Pane parent, string name, string icon)
    {
        var row = parent.Row(name);
        var glow = new Image { Sprite = Sprite.Glow, Color = Color.Clear, CatchesPointer = false };
        row.Object.AddChild("Glow", glow).Filling().Box.IgnoresLayout = true;
        var rarityIcon = Kit.Icon(row.Object, "UnlockedIcon", icon, 45f);
        var text = row.Text("", "Affix").Flexible(width: 1f);
        text.Object.Add(new CanvasGroup());
        text.Box.Pivot = Vector2.Zero; // a text that rolls in rises from its foot
        var slot = row.Object.Add(new CoreRuneHandmadeAffixSlot
        {
            RarityIcon = rarityIcon,
            AffixText = text,
            Shine = text.Object.AddChild("Shine", new Image { Sprite = Sprite.Glow, CatchesPointer = false }).Sized(200f, 90f).At(Spot.Left),
            LockButton = Kit.Button(row.Object, "Lock", "", Meaning.Plain, "Unlocked").Sized(96f, 90f),
            UnlockButton = Kit.Button(row.Object, "Unlock", "", Meaning.Go, "Lock").Sized(96f, 90f),
        });
        slot.LockButton.OnClick.Wire(slot.ToggleLock);
        slot.UnlockButton.OnClick.Wire(slot.ToggleLock);
        return slot;
    }
}
