/*
 * Shows one trade in two forms, a chip and a card, and SetPanelState picks which is seen: the card
 * comes at once but goes by a short fade. The wanted icon and amount are written to both forms, so
 * a change of form needs no new data. A click on the button runs through Claim to the action that
 * was bound last. Both templates share one Build and differ only in the button's words.
 */
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Following;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Levels.Props.Labels;

/// <summary>What a task wants: from afar a chip at its feet, from near a card with the reward and the button that claims it.</summary>
public sealed class MapPropLabel_RawItemTurnIn : MapPropLabel
{
    private const float HiddenScale = 0.8f;
    private const float CardDrop = 200f; // below a hero who stands in front; above are the speech bubble and, in portrait, the HUD

    private Action? _claimRewardAction;
    private Tween? _fade;

    public required CanvasGroup ClosePanel { get; init; }
    public required SceneObject FarPanel { get; init; }

    /// <summary>One on each panel.</summary>
    public required List<Image> RequiredItemIcons { get; init; }

    public required Label FarText { get; init; }
    public required Image RewardItemIcon { get; init; }
    public required Label RewardItemAmountText { get; init; }
    public required Label Note { get; init; }
    public required KitButton ClaimRewardButton { get; init; }
    public Color InsufficientItemTextColor { get; set; } = Color.Hex(0xFF7A6A);
    public float FadeOutDuration { get; set; } = 0.2f;

    /// <summary>
    /// The chip is on again from the first moment of the card's fade, so the room asked for is
    /// already the chip's.
    /// </summary>
    protected override Box Words => Box.Of(FarPanel.Active ? FarPanel : ClosePanel.Object);

    public static void SetIcon(Image image, Sprite? icon)
    {
        image.Sprite = icon;
        image.Enabled = icon is not null;
    }

    public void SetIcons(Sprite? requiredIcon, Sprite? rewardIcon, string rewardAmount)
    {
        RequiredItemIcons.ForEach(image => SetIcon(image, requiredIcon));
        SetIcon(RewardItemIcon, rewardIcon);
        SetRewardAmountText(rewardAmount);
    }

    /// <summary>
    /// "3" becomes "x3"; null or blank gives an empty text, for which Show hides the label.
    /// </summary>
    public void SetRewardAmountText(string rewardAmount) =>
        Show(RewardItemAmountText, string.IsNullOrWhiteSpace(rewardAmount) ? "" : "x" + rewardAmount);

    public void SetRequiredAmountText(int ownedAmount, int requiredAmount)
    {
        // Owned is raised to at least 0 and required to at least 1, so -2 of 0 reads "0/1". Having
        // 2 of 5 takes the colour for too few, yet the button keeps its usable look. Whether it
        // can be pressed is set apart from this, in BindClaimRewardButton.
        var owned = Math.Max(0, ownedAmount);
        var required = Math.Max(1, requiredAmount);
        SetAmountText($"{owned}/{required}");
        LabelText.Color = FarText.Color = owned < required ? InsufficientItemTextColor : Palette.Cream;
        ClaimRewardButton.Panel.Look = owned > 0 ? Palette.Of(Meaning.Spend) : Palette.Unusable; // a part is taken, too
    }

    public void SetAmountText(string text)
    {
        Show(LabelText, text);
        Show(FarText, text);
    }

    /// <summary>From afar it counts what was given, for the bag may hold nothing more of it.</summary>
    public void SetHandedOver(int amount, int of)
    {
        // An amount above 0 takes over the chip's text and colour, so this has to come after
        // SetRequiredAmountText, which writes the same ones. At 0 the chip stays as it was.
        Show(Note, amount > 0 ? Translate.T("Levels/HandedOver", amount, of) : "");
        if (amount > 0)
            (FarText.Text, FarText.Color) = ($"{amount}/{of}", Palette.Cream);
    }

    public void ShowClosePanel() => SetPanelState(showClosePanel: true);

    public void ShowFarPanel() => SetPanelState(showClosePanel: false);

    public void SetPanelState(bool showClosePanel)
    {
        // A fade still running would go on shrinking a card that has been called back, and switch
        // it off at the end.
        _fade?.Kill();
        FarPanel.Active = !showClosePanel;
        if (showClosePanel)
        {
            ClosePanel.Object.Active = true;
            ShowFading(0f);
        }
        else if (ClosePanel.Object.Active)
        {
            // The card stays active until the fade is over, or nothing of it would be seen. One
            // that is off already is left alone.
            _fade = new Tween(FadeOutDuration, ShowFading).On(this).OnEnd(() => ClosePanel.Object.Active = false);
        }
    }

    public void BindClaimRewardButton(Action onClick, bool interactable)
    {
        // Takes the place of the action before it. The button itself is wired once, in Build, so
        // binding again never makes one click claim twice.
        _claimRewardAction = onClick;
        ClaimRewardButton.Interactable = interactable;
    }

    private static void Show(Label label, string text)
    {
        label.Text = text;
        label.Object.Active = text.Length > 0;
    }

    private void ShowFading(float share)
    {
        // As share goes from 0 to 1, alpha falls from 1 to 0.5 and scale from 1 to 0.8; a share of
        // 0 restores the card in full.
        ClosePanel.Alpha = 1f - 0.5f * share;
        ClosePanel.Transform.LocalScale = new Vector3(float.Lerp(1f, HiddenScale, share));
    }

    private void Claim() => _claimRewardAction?.Invoke();

    [Template("TurnInLabel")]
    private static void BuildForTurnIn(SceneObject root) => Build(root, "Levels/HandOver");

    [Template("RewardFightLabel")]
    private static void BuildForFight(SceneObject root) => Build(root, "Levels/Claim");

    private static void Build(SceneObject root, string action)
    {
        // A root without size gives both panels one point to hang from. It is not passed through
        // AsColumn, which lets clicks through, because the card has a button.
        root.Add(new Box()).Sized(0f, 0f);
        var far = root.AddChild("Far", new Panel { Look = Palette.Chip, CatchesPointer = false })
            .Sized(height: 66f).At(Spot.Top, 0f, -30f).Object;
        far.Add(new RowLayout { Padding = new Margins(15f, 0f), Spacing = 9f, Alignment = Spot.Center });
        var farIcon = Kit.Icon(far, "Wanted", null, 51f);
        var farText = AddText(far, size: 34f);

        var close = Kit.In(root.AddChild("Close", new ColumnLayout()).Sized(width: 420f).At(Spot.Top, 0f, -CardDrop).Object);
        var card = close.Panel("Card", Palette.Toast, padding: 18f);
        var trade = card.Row("Trade", spacing: 9f).Object;
        var wanted = Kit.Icon(trade, "Wanted", null, 72f);
        var amount = AddText(trade, size: 38f);
        Kit.Icon(trade, "For", "ArrowRight", 42f);
        var label = root.Add(new MapPropLabel_RawItemTurnIn
        {
            UiLayer = ScreenSpaceLayers.Prompts,
            LabelText = amount,
            FarText = farText,
            FarPanel = far,
            ClosePanel = close.Object.Add(new CanvasGroup()),
            RequiredItemIcons = [farIcon, wanted],
            RewardItemIcon = Kit.Icon(trade, "Reward", null, 72f),
            RewardItemAmountText = AddText(trade, "Amount", size: 38f),
            Note = card.Text("", "Note", Letters.Centered, Palette.Gold),
            ClaimRewardButton = card.Button("Claim", action, Meaning.Spend),
        });
        label.ClaimRewardButton.OnClick.Wire(label.Claim);
        label.ClaimRewardButton.Object.Add(new ConfirmKey { Button = label.ClaimRewardButton, Follower = label });
        close.Object.Active = label.Note.Object.Active = false;
    }
}
