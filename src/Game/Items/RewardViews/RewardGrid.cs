using Velmoor.Engine.Ui;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>The cards of a whole reward in centred rows under a banner. When they are too many for the screen, all become smaller.</summary>
public sealed class RewardGrid : Component
{
    private const float CellWidth = 228f;
    private const float CellHeight = 276f;
    private const int FewestColumns = 4;
    private const float BannerDistance = 120f;

    /// <summary>At the sides, and above and below, where the banner and the hint of the view stand.</summary>
    private static readonly Vector2 Margin = new(40f, 330f);

    private readonly List<GetItemCard> _cards = [];
    private Vector2 _window;
    private int _count;
    private int _columns;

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
        var card = GetItemCard.Add(RowOf(_cards.Count), side: 180f).Sized(CellWidth, CellHeight);
        _cards.Add(card);
        card.Bind(item);
        return card;
    }

    private void Arrange()
    {
        _window = WindowSize;
        var room = _window - 2f * Margin;
        _columns = Enumerable.Range(FewestColumns, Math.Max(1, _count)).MaxBy(ScaleFor); // the fewest of equals
        var scale = ScaleFor(_columns);
        var size = SizeFor(_columns);
        Rows.Transform.LocalScale = new Vector3(scale);
        Rows.Resize(size.X, size.Y);
        Banner.AnchoredPosition = new Vector2(0f, size.Y * scale / 2f + BannerDistance);

        var rowsBefore = Rows.Object.Children.ToList();
        foreach (var (index, card) in _cards.Index())
            card.Object.SetParent(RowOf(index), keepWorldPlacement: false);
        foreach (var row in rowsBefore)
            row.Destroy();

        Vector2 SizeFor(int columns) => new(columns * CellWidth, (_count + columns - 1) / columns * CellHeight);
        float ScaleFor(int columns) => MathF.Min(1f, MathF.Min(room.X / SizeFor(columns).X, room.Y / SizeFor(columns).Y));
    }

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
