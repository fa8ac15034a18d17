using Velmoor.Engine.Drawing.Models;
using Velmoor.Game.CampCombat.Records;

namespace Velmoor.Game.CampCombat.Views;

/// <summary>A camp's flag on the quay. The leader's flies at the top of its mast, the other as high as its share of that score.</summary>
public sealed class CampFlag : Component
{
    private const float LowestHeight = 1.6f;
    private const float HighestHeight = 4.3f;

    private CampCombatFeature? _contest;

    public required string Camp { get; init; }
    public required SceneObject Cloth { get; init; }

    protected override void OnActivated()
    {
        _contest = CampCombatFeature.Instance;
        _contest?.Changed += Hoist;
        Hoist();
    }

    protected override void OnDeactivated() => _contest?.Changed -= Hoist;

    /// <summary>From 0 at the foot of the mast to 1 at its top. Both fly at the top while nobody has scored.</summary>
    private static float ShareOfMast(CampCombatTotals totals, string camp)
    {
        var best = Math.Max(totals.Red, totals.Blue);
        var own = camp == CampCombatSeason.Red ? totals.Red : totals.Blue;
        return best == 0 ? 1f : (float)own / best;
    }

    private void Hoist()
    {
        var share = ShareOfMast(_contest?.Totals ?? new CampCombatTotals(), Camp);
        Cloth.Transform.LocalPosition = Vector3.UnitY * float.Lerp(LowestHeight, HighestHeight, share);
    }

    [Template("CampFlag/Red")]
    private static void BuildRed(SceneObject root) => Build(root, CampCombatSeason.Red, "FinderFlag");

    [Template("CampFlag/Blue")]
    private static void BuildBlue(SceneObject root) => Build(root, CampCombatSeason.Blue, "KeeperFlag");

    private static void Build(SceneObject root, string camp, string recipe)
    {
        Template.Named("Prop/FlagMast").Instantiate(root);
        root.Add(new CampFlag { Camp = camp, Cloth = root.AddChild("Cloth", new Model { Recipe = recipe }).Object });
    }
}
