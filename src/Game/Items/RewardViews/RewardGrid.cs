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

    private int _columns = 1;
    private int _placed;

    public required Box Rows { get; init; }
    public required Box Banner { get; init; }

    /// <summary>Empties it, and makes room for so many cards.</summary>
    public void Prepare(int count)
    {
        Rows.Object.DestroyChildren();
        var room = FindInParents<Canvas>()!.WindowSize - 2f * Margin;
        _columns = Enumerable.Range(FewestColumns, Math.Max(1, count)).MaxBy(ScaleFor); // the fewest of equals
        _placed = 0;
        var scale = ScaleFor(_columns);
        var size = SizeFor(_columns);
        Rows.Transform.LocalScale = new Vector3(scale);
        Rows.Resize(size.X, size.Y);
        Banner.AnchoredPosition = new Vector2(0f, size.Y * scale / 2f + BannerDistance);

        Vector2 SizeFor(int columns) => new(columns * CellWidth, (count + columns - 1) / columns * CellHeight);
        float ScaleFor(int columns) => MathF.Min(1f, MathF.Min(room.X / SizeFor(columns).X, room.Y / SizeFor(columns).Y));
    }

    public GetItemCard AddCard(GameItem item)
    {
        if (_placed++ % _columns == 0)
            Rows.Object.AddChild("Row", new RowLayout { Alignment = Spot.Top });

        var card = GetItemCard.Add(Rows.Object.Children[^1], side: 180f).Sized(CellWidth, CellHeight);
        card.Bind(item);
        return card;
    }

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
