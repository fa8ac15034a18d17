using Velmoor.Engine.Ui;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>The cards of a whole reward in centred rows. When they are too many for the screen, all become smaller.</summary>
public sealed class RewardGrid : Component
{
    private const float CellWidth = 228f;
    private const float CellHeight = 276f;
    private const float MostWidth = 1000f;

    private int _columns = 1;
    private int _placed;

    /// <summary>Empties it, and makes room for so many cards.</summary>
    public void Prepare(int count)
    {
        Object.DestroyChildren();
        (_columns, _placed) = (Math.Max(4, (int)MathF.Ceiling(MathF.Sqrt(count))), 0);
        Transform.LocalScale = new Vector3(MathF.Min(1f, MostWidth / (_columns * CellWidth)));
        Box.Of(Object).Resize(_columns * CellWidth, (count + _columns - 1) / _columns * CellHeight);
    }

    public GetItemCard AddCard(GameItem item)
    {
        if (_placed++ % _columns == 0)
            Object.AddChild("Row", new RowLayout { Alignment = Spot.Top });

        var card = GetItemCard.Add(Object.Children[^1], side: 180f).Sized(CellWidth, CellHeight);
        card.Bind(item);
        return card;
    }

    internal static RewardGrid Add(SceneObject parent) =>
        parent.AddChild("Cards", new ColumnLayout { Alignment = Spot.Top }).Sized(MostWidth, CellHeight).At(Spot.Center).Object.Add<RewardGrid>();
}
