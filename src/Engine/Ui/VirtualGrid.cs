using Velmoor.Engine.Scenes;

namespace Velmoor.Engine.Ui;

/// <summary>
/// Shows a list of any length with only as many cards as one can see. It stands on the content of a <see cref="ScrollView"/>
/// beside a <see cref="GridLayout"/>, which is switched off and only says how the cells stand.
/// </summary>
[HookOrder(1)] // after the scroll view has moved
public sealed class VirtualGrid : UiComponent, IContent
{
    private const int SpareRows = 1;

    private readonly Dictionary<int, Component> _cards = [];
    private readonly Stack<Component> _free = [];
    private Func<Component>? _make;
    private Action<Component, int>? _show;
    private (int First, int End, GridPlan Plan) _shown;
    private int _seenLook;

    public required GridLayout Grid { get; init; }

    public int Count { get; private set; }

    private ScrollView? Scroll => FindInParents<ScrollView>(includeInactive: true);

    public Extent Width => Grid.WidthOf(Count);

    public Extent HeightFor(float width) => Grid.HeightOf(Count, width);

    /// <summary>Shows a list anew.</summary>
    /// <param name="make">Makes a card below this object. Cards are used again for other places of the list.</param>
    /// <param name="show">Gives a card what stands at a place of the list.</param>
    public void Fill<TCard>(int count, Func<TCard> make, Action<TCard, int> show) where TCard : Component
    {
        Grid.Enabled = false;
        Count = count;
        (_make, _show) = (make, (card, index) => show((TCard)card, index));
        Box.MarkLayoutDirty();
        Scroll?.StayInside();
        Refresh();
    }

    /// <summary>Gives every card in sight its content again. Each keeps its place, for a finger may lie on it.</summary>
    public void Refresh() => Update(showsAll: true);

    /// <summary>The card at a place of the list, or null while it is out of sight.</summary>
    public TCard? CardAt<TCard>(int index) where TCard : Component => _cards.GetValueOrDefault(index) as TCard;

    protected override void OnLateFrameUpdate()
    {
        if (_seenLook != Changes.Look)
            Update();
    }

    private void Update(bool showsAll = false)
    {
        if (_make is null)
            return;
        var plan = Grid.PlanFor(Count, Box.Size);
        var (first, end) = RowsInSight(plan);
        (first, end) = (Math.Min(first * plan.Columns, Count), Math.Min(end * plan.Columns, Count));
        if (showsAll || (first, end, plan) != _shown)
        {
            _shown = (first, end, plan);
            Place(first, end, plan, showsAll);
        }

        _seenLook = Changes.Look;
    }

    private void Place(int first, int end, in GridPlan plan, bool showsAll)
    {
        foreach (var (index, card) in _cards)
        {
            if (index >= first && index < end)
                continue;
            _cards.Remove(index);
            _free.Push(card);
        }

        for (var index = first; index < end; index++)
        {
            if (!_cards.TryGetValue(index, out var card))
            {
                card = _free.TryPop(out var used) ? used : _make!();
                card.Object.Active = true;
                _cards[index] = card;
                _show!(card, index);
            }
            else if (showsAll)
            {
                _show!(card, index);
            }

            Box.Of(card.Object).PutAt(plan.CornerOf(index), plan.Cell);
        }

        foreach (var card in _free)
            card.Object.Active = false;
        Changes.MarkLayout();
    }

    private (int First, int End) RowsInSight(in GridPlan plan)
    {
        var window = Scroll?.Window ?? Box;
        var seen = window.RectIn(Box);
        var (top, bottom) = (Box.Rect.Bottom - seen.Bottom, Box.Rect.Bottom - seen.Y); // from the upper edge down
        var (one, other) = ((top - plan.Start.Y) / plan.Step.Y, (bottom - plan.Start.Y) / plan.Step.Y); // in rows
        var first = (int)MathF.Floor(MathF.Min(one, other)) - SpareRows;
        var end = (int)MathF.Ceiling(MathF.Max(one, other)) + SpareRows;
        return (Math.Max(first, 0), Math.Max(end, 0));
    }
}
