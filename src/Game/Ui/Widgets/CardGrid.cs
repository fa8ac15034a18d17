using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui.Widgets;

/// <summary>
/// Any number of cards in a hollow, of which only those in sight exist: <c>bag.Fill(items.Count, (card, i) =&gt; card.Show(...))</c>.
/// Empty places fill the rest.
/// </summary>
public sealed class CardGrid : Component
{
    private const float CardSide = 150f;

    private int _count;
    private Action<Card, int>? _show;
    private string _emptyTerm = "";
    private float _height; // that the empty places fill

    public required VirtualGrid Grid { get; set; }

    /// <summary>Says in the middle why there is nothing, or nothing yet.</summary>
    public required Label Note { get; set; }

    /// <summary>Hears the place of the card that was tapped.</summary>
    public EventList<int> OnTapped { get; } = new();

    /// <summary>For screens whose cards show more than usual: the moment to add it.</summary>
    public EventList<Card> OnCardMade { get; } = new();

    /// <summary>And the moment to hide it, because the card becomes an empty place.</summary>
    public EventList<Card> OnCardEmptied { get; } = new();

    /// <summary>The place whose card is marked; -1 for none.</summary>
    public int Chosen
    {
        get;
        set
        {
            Grid.CardAt<Card>(field)?.IsChosen = false;
            field = value;
            Grid.CardAt<Card>(value)?.IsChosen = true;
        }
    } = -1;

    /// <param name="emptyTerm">Says why there is nothing; without it, empty places do.</param>
    public void Fill(int count, Action<Card, int> show, string emptyTerm = "")
    {
        (_count, _show, _emptyTerm, _height) = (count, show, emptyTerm, Grid.Box.Above!.Height);
        Note.Text = count == 0 && emptyTerm.Length > 0 ? Translate.T(emptyTerm) : "";
        Grid.Object.Active = Note.Text.Length == 0; // empty places would run through the note
        Grid.Fill(WithEmptyPlaces(count), MakeCard, ShowPlace);
    }

    protected override void OnLateFrameUpdate()
    {
        if (_show is not null && _height != Grid.Box.Above!.Height) // the player has stretched the window
            Fill(_count, _show, _emptyTerm);
    }

    internal static CardGrid Add(SceneObject parent, string name, int columns)
    {
        var window = ScrollPane.Hollow(parent, name);
        var content = window.Object.AddChild("Content", new GridLayout
        {
            CellSize = new Vector2(CardSide),
            Spacing = new Vector2(27f, 24f),
            Padding = new Margins(9f, 21f),
            Alignment = Spot.Top,
            Columns = columns,
        });
        var grid = ScrollPane.Attach(content.Object.Add(new VirtualGrid { Grid = content }));
        return window.Object.Parent!.Add(new CardGrid { Grid = grid, Note = ScrollPane.AddNote(window) });
    }

    private Card MakeCard()
    {
        var card = Card.Add(Grid.Object, "Card");
        card.TakesDoubleClicks = false; // where a tap picks a card, another takes it back
        card.OnClick.Add(() => OnTapped.Invoke(card.Place));
        OnCardMade.Invoke(card);
        return card;
    }

    private void ShowPlace(Card card, int index)
    {
        card.Place = index;
        card.IsChosen = index == Chosen;
        card.Panel.CatchesPointer = index < _count;
        if (index < _count)
        {
            _show!(card, index);
            return;
        }

        card.ShowEmpty();
        OnCardEmptied.Invoke(card);
    }

    private int WithEmptyPlaces(int count)
    {
        var columns = Grid.Grid.ColumnsIn(count, Grid.Box.Width);
        var rows = (int)MathF.Ceiling((_height - Grid.Grid.Padding.Top) / (CardSide + Grid.Grid.Spacing.Y));
        return Math.Max(Math.Max(rows, 1), (count + columns - 1) / columns) * columns;
    }
}
