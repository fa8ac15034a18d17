using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>
/// The cards of a whole reward in centred rows under a banner. When they are too many for the screen, all become smaller, and go
/// without their names once nobody could read them.
/// </summary>
public sealed class RewardGrid : Component
{
    private const float CardSide = 180f;
    private const float LeastScaleOfNames = 0.86f; // 12 pixels at 1280 x 720
    private const int FewestColumns = 4;
    private const float BannerDistance = 120f;

    /// <summary>At the sides, and above and below, where the banner and the hint of the view stand.</summary>
    private static readonly Vector2 Margin = new(40f, 330f);

    private static readonly Vector2 CellWithName = new(228f, 276f);
    private static readonly Vector2 CellWithoutName = new(CardSide + 18f);

    private readonly List<GetItemCard> _cards = [];
    private Vector2 _window;
    private int _count;
    private int _columns;
    private Vector2 _cell;

    public required Box Rows { get; init; }
    public required Box Banner { get; init; }

    private Vector2 WindowSize => FindInParents<Canvas>()!.WindowSize;

    protected override void OnFrameUpdate()
    {
        if (_count > 0 && _window != WindowSize)
            Arrange();
    }

    /// <summary>Empties it, and makes room for so many cards.</summary>
    public void Prepare(int count)
    {
        Rows.Object.DestroyChildren();
        _cards.Clear();
        _count = count;
        Arrange();
    }

    public GetItemCard AddCard(GameItem item)
    {
        var card = GetItemCard.Add(RowOf(_cards.Count), CardSide);
        _cards.Add(card);
        card.Bind(item);
        FitToCell(card);
        return card;
    }

    private void Arrange()
    {
        _window = WindowSize;
        var room = _window - 2f * Margin;
        var scale = Choose(CellWithName);
        if (scale < LeastScaleOfNames)
            scale = Choose(CellWithoutName);
        var size = SizeFor(_columns);
        Rows.Transform.LocalScale = new Vector3(scale);
        Rows.Resize(size.X, size.Y);
        Banner.AnchoredPosition = new Vector2(0f, size.Y * scale / 2f + BannerDistance);

        var rowsBefore = Rows.Object.Children.ToList();
        foreach (var (index, card) in _cards.Index())
        {
            card.Object.SetParent(RowOf(index), keepWorldPlacement: false);
            FitToCell(card);
        }

        foreach (var row in rowsBefore)
            row.Destroy();

        float Choose(Vector2 cell)
        {
            _cell = cell;
            _columns = Enumerable.Range(FewestColumns, Math.Max(1, _count)).MaxBy(ScaleFor); // the fewest of equals
            return ScaleFor(_columns);
        }

        Vector2 SizeFor(int columns) => _cell * new Vector2(columns, (_count + columns - 1) / columns);
        float ScaleFor(int columns) => MathF.Min(1f, MathF.Min(room.X / SizeFor(columns).X, room.Y / SizeFor(columns).Y));
    }

    private void FitToCell(GetItemCard card) => card.Sized(_cell.X, _cell.Y).NameText.Object.Active = _cell == CellWithName;

    /// <summary>For cards that come one after the other: the first of a row begins it.</summary>
    private SceneObject RowOf(int index) => index % _columns == 0
        ? Rows.Object.AddChild("Row", new RowLayout { Alignment = Spot.Top }).Object
        : Rows.Object.Children[^1];

    internal static RewardGrid Add(SceneObject parent)
    {
        var root = parent.AddChild("Rewards", new Box()).Object;
        LuckyChestView.AddRays(root, 1100f);
        var banner = root.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(600f, 117f).At(Spot.Center);
        Kit.Label(banner.Object, "Title", "Rewards/Title", Letters.Title, Palette.Cream, outline: 4f);
        var rows = root.AddChild("Cards", new ColumnLayout { Alignment = Spot.Top }).At(Spot.Center);
        return root.Add(new RewardGrid { Rows = rows.Box, Banner = banner.Box });
    }
}
