/*
 * Draws a rune, a material or an empty place on a shared Card and tells a tap from a long press.
 * Each Bind method goes through BindEmpty first, so nothing of the former content stays, and then
 * adds what its own content needs. A press is noted in OnPointerDown and timed in OnFrameUpdate;
 * once it has lasted long enough, the long press fires and the click that follows is swallowed by
 * HandleSelected. On attaches the view to a card once and gives back the same view afterwards.
 * SetState has to follow a bind, because binding clears the choice and the fade.
 */
using Velmoor.Engine.Drawing.Effects;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.CoreRunes.Records;
using Velmoor.Game.CoreRunes.Texts;
using Velmoor.Game.Gear;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Missions.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>A card that shows a rune, a material or nothing. It can be tapped and held.</summary>
public sealed class CoreRuneHandmadeCardView : Component
{
    private const float LongPressSeconds = 0.9f;
    private const float BlockedAlpha = 0.4f;

    private Action? _onSelected;
    private Action? _onLongPressed;
    /// <summary>
    /// The press being timed; null when there is none, when the card has no long-press handler, or
    /// once the long press has fired.
    /// </summary>
    private PointerEvent? _heldBy;
    private float _pressedAt;
    /// <summary>
    /// Set when a long press fires, so that letting go does not count as a tap too. Binding leaves
    /// it alone, because the long-press handler may bind this card again before the finger is
    /// lifted.
    /// </summary>
    private bool _suppressNextClick;

    /// <summary>The icon that an empty card shows faintly; null for a plain empty place.</summary>
    public string? SocketSign { get; set; }

    public required Card Face { get; init; }
    public required CanvasGroup Fader { get; init; }
    public required Image Glow { get; init; }
    public required ParticleSystem Sparks { get; init; }
    public required SceneObject Tick { get; init; }
    public required SceneObject EquippedMark { get; init; }
    public required SceneObject FavouriteMark { get; init; }

    /// <param name="onSelected">Null for a card that is only looked at.</param>
    public void Bind(Sprite? icon, string label, int rarity, Action? onSelected)
    {
        // Has to come first: it clears the handlers, the marks, the glow and the state, and would
        // wipe out what is set below. The icon then goes back to white, since a socket sign may
        // have left it faint and violet.
        BindEmpty();
        Face.Show(icon, rarity, label);
        Face.Icon.Color = Color.White;
        (_onSelected, Face.Panel.CatchesPointer) = (onSelected, onSelected is not null);
    }

    /// <summary>A rune that is yet to be made.</summary>
    public void BindDisplay(CoreRuneFamily family, string label)
    {
        // Bind leaves the icon white and the glow clear, so the family colours are put on
        // afterwards.
        Bind(family.GetFamilyIcon(), label, rarity: 0, onSelected: null);
        ShowFamily(family);
    }

    /// <summary>
    /// No family colours follow here, so a material keeps a white icon and no glow.
    /// </summary>
    public void BindMaterial(string key, string label, Action? onSelected = null) =>
        Bind(CoreRuneHandmadeUI.GetRawItemIcon(key), label, CoreRuneHandmadeUI.GetRawItemRarity(key), onSelected);

    /// <summary>Labelled with its family.</summary>
    public void BindRune(CoreRuneSaveData rune) =>
        BindRuneCard(rune, CoreRuneLocalization.GetFamilyName(rune.Family), onSelected: null, onLongPressed: null);

    /// <summary>Labelled with its core. Null empties the card.</summary>
    public void BindRuneByMainAffix(CoreRuneSaveData? rune, Action? onSelected = null, Action? onLongPressed = null)
    {
        if (rune is null)
            BindEmpty();
        else
            BindRuneCard(rune, CoreRuneHandmadeUI.FormatRuneDisplayName(rune), onSelected, onLongPressed);
    }

    public void ShowFamily(CoreRuneFamily family) => (Face.Icon.Color, Glow.Color) = (family.GetIconTint(), family.GetColor());

    public void BindEmpty()
    {
        Face.ShowEmpty();
        Glow.Color = Color.Clear;
        // Drawn over the plain empty face, so ShowEmpty has to run before it.
        if (SocketSign is not null)
            (Face.Panel.Look, Face.Icon.Sprite, Face.Icon.Color) = (Palette.Slate, SocketSign, Altar.Violet.WithAlpha(0.35f));
        // Also brings the alpha back to 1, so a blocked card does not stay faded when it is used
        // again.
        SetState(isSelected: false);
        // With _heldBy cleared as well, a press begun on the old content cannot fire a long press
        // on the new.
        FavouriteMark.Active = EquippedMark.Active = Face.Panel.CatchesPointer = false;
        (_onSelected, _onLongPressed, _heldBy) = (null, null, null);
    }

    /// <param name="isBlocked">It fades, but still hears a tap, so that its screen can say why not.</param>
    public void SetState(bool isSelected, bool isBlocked = false)
    {
        Face.IsChosen = Tick.Active = isSelected;
        Fader.Alpha = isBlocked ? BlockedAlpha : 1f;
    }

    /// <summary>Something good has come of it.</summary>
    public void Celebrate(HapticType haptic)
    {
        // Clearing first lets a second celebration start afresh while sparks of the last one are
        // still flying.
        Sparks.StopAndClear();
        Sparks.Play();
        CoreRuneUIFeedback.PlaySuccess(this, haptic);
    }

    protected override void OnPointerDown(PointerEvent pointer)
    {
        // Buttons other than 0 are ignored. A new press drops a leftover suppression, for instance
        // when the pointer left the card after a long press and no click came to use it up.
        if (pointer.Button == 0)
            (_suppressNextClick, _heldBy, _pressedAt) = (false, _onLongPressed is null ? null : pointer, Time.UnscaledNow);
    }

    protected override void OnPointerUp(PointerEvent pointer) => _heldBy = null;

    /// <summary>
    /// Leaving the card ends the hold, so coming back without a new press does not resume the
    /// timing.
    /// </summary>
    protected override void OnPointerLeave(PointerEvent pointer) => _heldBy = null;

    protected override void OnFrameUpdate()
    {
        // The pattern fails for null and for a pointer that is dragging, so scrolling a list does
        // not open a card. A press at 10.0 seconds fires in the first frame at or after 10.9.
        if (_heldBy is not { IsDragging: false } || Time.UnscaledNow - _pressedAt < LongPressSeconds)
            return;

        (_heldBy, _suppressNextClick) = (null, true);
        // The hold was cleared just before, so the handler runs once for a press, however long the
        // finger stays down.
        CoreRuneUIFeedback.PlayHaptic(HapticType.Medium);
        _onLongPressed?.Invoke();
    }

    private void BindRuneCard(CoreRuneSaveData rune, string label, Action? onSelected, Action? onLongPressed)
    {
        // Bind empties the card, so the marks, the long press and the family colours all have to
        // be set after it. A position other than Bag counts as equipped.
        Bind(rune.Family.GetFamilyIcon(), label, rune.GetItemRarity(), onSelected);
        (FavouriteMark.Active, EquippedMark.Active) = (rune.Favourited, rune.EquipmentPosition != EquipmentPosition.Bag);
        _onLongPressed = onLongPressed;
        ShowFamily(rune.Family);
    }

    private void HandleSelected()
    {
        // This click is the end of a long press that has already been answered; the flag is used
        // up, so the next tap counts again.
        if (_suppressNextClick)
        {
            _suppressNextClick = false;
            return;
        }

        // Traced before the handler runs, and also for a click on a card that has none.
        CoreRuneUITrace.CardClicked(this, isSelectable: _onSelected is not null);
        _onSelected?.Invoke();
    }

    internal static CoreRuneHandmadeCardView Add(Pane parent, string name, float side = 150f) => On(parent.Card(name, side));

    /// <summary>A place on the altar. While it is empty, a faint sign says what belongs there.</summary>
    internal static CoreRuneHandmadeCardView AddSocket(Pane parent, string name, float side, string sign)
    {
        // The sign is only stored here; BindEmpty draws it, so it is seen once the card is next
        // emptied.
        var view = Add(parent, name, side);
        view.SocketSign = sign;
        return view;
    }

    /// <summary>The one on a card of a grid, which gets it when it is first shown.</summary>
    internal static CoreRuneHandmadeCardView On(Card card)
    {
        // Asking again for the same card must not add a second glow, second marks or a second
        // click handler, which would answer each tap twice.
        if (card.Find<CoreRuneHandmadeCardView>() is { } known)
            return known;

        card.Foot.Style = card.Foot.Style with { Wrap = true, MinSize = 20f }; // names of two words
        card.Foot.Between(0f, 0f, 1f, 0.42f, new Margins(4f, 0f, 4f, 4f));
        var glow = card.Object.AddChild("Glow", new Image { Sprite = Sprite.Glow, Color = Color.Clear, CatchesPointer = false }).Filling(3f);
        // Moves the glow from the end of the children to the icon's place in their order.
        glow.Object.SiblingIndex = card.Icon.Object.SiblingIndex;
        var view = card.Object.Add(new CoreRuneHandmadeCardView
        {
            Face = card,
            Fader = card.Object.Add(new CanvasGroup()),
            Glow = glow,
            Sparks = MissionSparks.Add(card.Object, playsAtOnce: false, size: 0.8f),
            Tick = Mark("Tick", "Check", Spot.TopRight, -6f),
            EquippedMark = Mark("Equipped", "Hero", Spot.Left, 6f),
            FavouriteMark = Mark("FavouriteButton", "Favourite", Spot.TopLeft, 6f),
        });
        card.OnClick.Wire(view.HandleSelected);
        return view;

        SceneObject Mark(string name, string icon, Spot spot, float x)
        {
            var mark = Kit.Icon(card.Object, name, icon, 45f).At(spot, x, -6f).Object;
            mark.Active = false;
            return mark;
        }
    }
}
