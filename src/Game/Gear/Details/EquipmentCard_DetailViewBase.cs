using Velmoor.Engine.Ui;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Gear.Details;

/// <summary>A popup that tells all about one piece, or why nobody can wear it any more. Its subclass adds what the player can do.</summary>
public abstract class EquipmentCard_DetailViewBase : PopUpView
{
    private IReadOnlyList<UniqueEquipmentSaveData>? _wornByStranger;
    private bool _showAffixTextDetails;

    public required Label NameText { get; init; }
    public required EquipmentHeader Header { get; init; }
    public required EquipmentInfo Info { get; init; }
    public required SceneObject BalanceUpdatePanel { get; init; }
    public required Label BalanceUpdatedReason { get; init; }

    public UniqueEquipmentSaveData? UniqueEquipmentSaveData { get; private set; }
    public int HeroID { get; private set; }

    /// <summary>The player does not own the piece.</summary>
    protected bool IsPreview { get; private set; }

    /// <param name="wornByStranger">By which sets are counted; null for what the player's own hero wears.</param>
    protected void Show(
        UniqueEquipmentSaveData piece, int heroID, bool isPreview, IReadOnlyList<UniqueEquipmentSaveData>? wornByStranger = null)
    {
        (UniqueEquipmentSaveData, HeroID, IsPreview, _wornByStranger) = (piece, heroID, isPreview, wornByStranger);
        RefreshView();
    }

    protected void RefreshView()
    {
        if (UniqueEquipmentSaveData is not { } piece)
            return;

        var face = CardFace.Of(piece);
        NameText.Text = face.Row is null ? Translate.T("EquipmentView_Title") : EquipmentTexts.GetName(face.Row);
        Header.Show(face, HeroID, IsPreview, _showAffixTextDetails);
        if (face.NeedsReset)
            ShowEquipmentIsBalanceUpdated(piece);
        else
            ShowInfo(face);
        RefreshButtons(face);
    }

    protected abstract void RefreshButtons(in CardFace face);

    protected void ToggleShowDetails()
    {
        _showAffixTextDetails = !_showAffixTextDetails;
        RefreshView();
    }

    private void ShowEquipmentIsBalanceUpdated(UniqueEquipmentSaveData piece)
    {
        (BalanceUpdatePanel.Active, Info.Object.Active) = (true, false);
        BalanceUpdatedReason.Text = piece.EquipmentBalancedUpdated().Reason;
    }

    private void ShowInfo(in CardFace face)
    {
        (BalanceUpdatePanel.Active, Info.Object.Active) = (false, true);
        var worn = _wornByStranger ?? HeroSaveData.Find(HeroID)?.GetWornUniques() ?? [];
        var displaced = IsPreview ? null : EquipmentActions.FindDisplaced(face.Piece, HeroID);
        Info.Show(face.Piece, face.Row!, HeroID, worn, displaced, _showAffixTextDetails);
    }
}
