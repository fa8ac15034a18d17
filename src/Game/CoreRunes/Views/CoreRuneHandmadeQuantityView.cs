/*
 * Asks for an amount and hands it to the caller's callback. Show takes a Question, which holds the
 * material, the limit, the callback and, if wanted, a price; it sets up the stepper and draws the
 * rest through Refresh. The stepper and the two shortcut buttons change the amount through
 * SetAmount, which marks the view stale so that the need and the price follow.
 */
using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.CoreRunes.Views;

/// <summary>Asks how many of a material to use.</summary>
public sealed class CoreRuneHandmadeQuantityView : CoreRuneScreen
{
    public const string TemplateName = "CoreRuneQuantityView";
    public const int LargestAmount = 99;

    private Question _question = null!;

    public required Label TitleText { get; init; }
    public required CoreRuneHandmadeCardView ItemCard { get; init; }
    public required Stepper Amount { get; init; }
    public required Label CostText { get; init; }

    /// <param name="Cost">The price of an amount, as a text.</param>
    public sealed record Question(
        string Title, string MaterialKey, int Maximum, Action<int> Submitted, Func<int, string>? Cost = null, int UnitsPerStep = 1);

    public void Show(Question question)
    {
        _question = question;
        // Kept from 1 to 99: a Maximum of 250 gives 99, and one of 0 or less still gives 1.
        Amount.Most = Math.Clamp(question.Maximum, 1, LargestAmount);
        Amount.Value = 1;
        LocalizedText.Write(TitleText, question.Title);
        Refresh();
    }

    protected override void Refresh()
    {
        var owned = Owned(_question.MaterialKey);
        // The stepper counts steps, not units. With 10 units a step, an amount of 3 is shown as a
        // need of 30, while Cost and Submitted both receive 3.
        ItemCard.BindMaterial(_question.MaterialKey, CoreRuneHandmadeUI.FormatRequiredAmount(owned, Amount.Value * _question.UnitsPerStep));
        // Without a price function the text is emptied and its object switched off.
        CostText.Text = _question.Cost?.Invoke(Amount.Value) ?? "";
        CostText.Object.Active = _question.Cost is not null;
    }

    private void SetAmount(int amount)
    {
        Amount.Value = amount;
        MarkStale();
    }

    /// <summary>
    /// The largest amount for this question, which may be less than LargestAmount.
    /// </summary>
    private void SetMaximum() => SetAmount(Amount.Most);

    private void ResetAmount() => SetAmount(1);

    private void Submit()
    {
        CoreRuneUIFeedback.PlayHaptic(HapticType.Medium);
        // Hidden before the callback runs, so the callback may open another view without this one
        // on screen.
        Hide();
        _question.Submitted(Amount.Value);
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "CoreRune/UI/ExchangeAmount");
        var card = CoreRuneHandmadeCardView.Add(Altar.Add(window).Row(), "Material", 210f);
        var row = window.Row("Amounts");
        var least = row.Button("Least", "1", Meaning.Plain);
        var view = window.AsPopup(new CoreRuneHandmadeQuantityView
        {
            TitleText = window.Title,
            ItemCard = card,
            Amount = row.Stepper("Amount", 1, LargestAmount),
            CostText = window.Text("", "Cost", Letters.Caption),
        });
        least.OnClick.Wire(view.ResetAmount);
        row.Button("Most", "MAX", Meaning.Plain).OnClick.Wire(view.SetMaximum);
        view.Amount.OnChanged.Wire(view.SetAmount);
        window.Row("Buttons").Button("Submit", "Common_Confirm", Meaning.Go).OnClick.Wire(view.Submit);
    }
}
