/*
 * One buff's card, which looks at the manager anew on each Changed event and stores nothing about
 * the buff itself. While the buff is off it shows a button and a shaded picture; while it runs, a
 * marked background and the time left. A press goes through Clicked to
 * TimeLimitedBuffManager.Request, and the Changed event that this raises brings the card up to
 * date. Add builds the card and wires the button.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Ui;
using Velmoor.Game.Clock;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Buffs;

/// <summary>The card of one buff: what it does, and the button that starts it or the time that it has left.</summary>
public sealed class TimeLimitedBuffPanel : Component
{
    public required TimeLimitedBuffEffect Effect { get; init; }
    public required Panel Background { get; init; }
    public required SceneObject NotAppliedMask { get; init; }
    public required Button PurchaseButton { get; init; }
    public required Label TimeCountText { get; init; }
    public required Label Description { get; init; }

    protected override void OnActivated()
    {
        TimeLimitedBuffManager.Changed += Refresh;
        // The next Changed event may be a second away, so the card is filled right here.
        Refresh();
    }

    protected override void OnDeactivated() => TimeLimitedBuffManager.Changed -= Refresh;

    /// <summary>
    /// Request checks for itself whether it may start, so no test is needed here; without a manager
    /// the press does nothing.
    /// </summary>
    public void Clicked() => TimeLimitedBuffManager.Instance?.Request(Effect);

    public void Refresh()
    {
        var buffs = TimeLimitedBuffManager.Instance;
        var seconds = buffs?.RemainingSeconds(Effect) ?? 0;
        // The time left is in whole seconds, so below 1 means 0, which is also the answer when
        // there is no manager.
        var isOff = seconds < 1;
        Background.Look = isOff ? Palette.Panel : Palette.MarkedPanel;
        // Button and time are opposites and have the same size of 252 by 108, so one takes the
        // other's place in the row.
        NotAppliedMask.Active = PurchaseButton.Object.Active = isOff;
        // Visible is not the same as usable: while another buff's request is under way, the button
        // can be seen but not pressed.
        PurchaseButton.Interactable = buffs?.CanRequest(Effect) == true;
        TimeCountText.Object.Active = !isOff;
        TimeCountText.Text = GameTimeUtlity.SecondToTimeSpanString(seconds);
        // A missing definition or an empty key gives an empty text; otherwise the row's value is
        // filled into the translated sentence.
        Description.Text = buffs?.GetDefinition(Effect) is { DescriptionTranslationKey.Length: > 0 } row
            ? Translate.T(row.DescriptionTranslationKey, row.Value)
            : "";
    }

    /// <summary>
    /// The respawn buff has no arm of its own and gets its picture from the last one, as would an
    /// effect added later.
    /// </summary>
    internal static string IconOf(TimeLimitedBuffEffect effect) => effect switch
    {
        TimeLimitedBuffEffect.AttackAndMagicAttackBonus => "Attack",
        TimeLimitedBuffEffect.AttackSpeedBonus => "AttackSpeed",
        TimeLimitedBuffEffect.GoldBonus => "Gold",
        _ => "EnemyIcon",
    };

    internal static void Add(Pane parent, TimeLimitedBuffEffect effect, int rarity)
    {
        var background = parent.Object.AddChild(effect.ToString(), new Panel { Look = Palette.Panel });
        background.Object.Add(new RowLayout { Spacing = 24f, Padding = 18f, Alignment = Spot.Left });
        var card = new Pane(background.Object);
        var showcase = card.Showcase(IconOf(effect), rarity, height: 162f, width: 162f).Object.Parent!;
        // Placed inside the showcase's parent so that it shades the picture only, not the text or
        // the button.
        var mask = showcase.AddChild("NotApplied", new Image { Sprite = new PanelSprite(27f), Color = Palette.Dark.WithAlpha(0.25f) }).Object;
        var description = card.Text("", "Description").Flexible(width: 1f);
        var button = card.Button("Watch", "Shop/Start", Meaning.Go, "Ad").Sized(252f, 108f);
        button.OnClick.Wire(card.Object.Add(new TimeLimitedBuffPanel
        {
            Effect = effect,
            Background = background,
            NotAppliedMask = mask,
            Description = description,
            PurchaseButton = button,
            TimeCountText = card.Text("", "TimeLeft", Letters.Caption).Sized(252f, 108f),
        }).Clicked);
    }
}
