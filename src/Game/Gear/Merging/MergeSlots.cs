/*
 * Draws a MergeSelection as a sum of target and foods with the coming piece above. Add builds the
 * panel once, and Show redraws all of it from the selection and the MergeRule, so it must be
 * called after every change of the selection. Food slots that still wait for a piece get a faint
 * card from ShowWanted, and DescribeFood words the same need for the guide line. Taps on the lower
 * three slots go out through OnTapped; what they do is left to the listener.
 */
using Velmoor.Engine.Text;
using Velmoor.Engine.Ui;
using Velmoor.Game.Data;
using Velmoor.Game.Gear.Cards;
using Velmoor.Game.Gear.Details;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Gear.Merging;

/// <summary>The sum at the top of the merge screen: the target and its foods, and above them what they will become.</summary>
public sealed class MergeSlots : Component
{
    private const float WantedAlpha = 0.45f;

    public required UniqueEquipmentCard_MergeCard Result { get; init; }
    public required UniqueEquipmentCard_MergeCard Target { get; init; }
    public required UniqueEquipmentCard_MergeCard FoodA { get; init; }
    public required UniqueEquipmentCard_MergeCard FoodB { get; init; }

    /// <summary>Covers the second food's slot where one food is enough.</summary>
    public required SceneObject FoodBDisabledBlock { get; init; }

    /// <summary>Says what to do next.</summary>
    public required Label Guide { get; init; }

    /// <summary>Says what the next tier brings, and what not.</summary>
    public required Label Gain { get; init; }

    /// <summary>A staged card was tapped.</summary>
    public EventList OnTapped { get; } = new();

    public void Show(MergeSelection selection, int heroID)
    {
        var target = selection.Target;
        // The rule is looked up by the tier that the target has now, not the one it will reach: a
        // target of tier 4 needs two foods, one of tier 3 a single one.
        var needsFoodB = target is not null && MergeRule.Of(target.Tier).NeedFoodB;
        Target.ShowInSlot(target, heroID);
        FoodA.ShowInSlot(selection.FoodA, heroID);
        FoodB.ShowInSlot(selection.FoodB, heroID);
        // ShowWanted may have left the food slots faint at the last call, so both start from full
        // strength again.
        FoodA.Get<CanvasGroup>().Alpha = FoodB.Get<CanvasGroup>().Alpha = 1f;
        FoodBDisabledBlock.Active = target is not null && !needsFoodB;
        if (target is null)
        {
            Result.ShowEmpty();
            (Guide.Text, Gain.Text) = (Translate.T(selection.HasMergables ? "EquipmentMerge/PickTarget" : "EquipmentMerge/NoTarget"), "");
            return;
        }

        // A preview that is not saved. The level is the highest among the staged pieces, so it can
        // rise with each food that is added.
        var result = new UniqueEquipmentSaveData { ID = target.ID, Tier = target.Tier + 1, Level = selection.ResultLevel };
        Result.Bind(CardFace.Of(result), heroID);
        Gain.Text = EquipmentTexts.GetTierGain(target.Row!, result.Tier);
        // Needs no look at the rule, since every rule asks for at least one food. It has to follow
        // ShowInSlot, whose card it draws over.
        if (selection.FoodA is null)
            ShowWanted(FoodA, target);
        if (selection.FoodB is null && needsFoodB)
            ShowWanted(FoodB, target);
        // Foods fill up in order, so before all is selected there is at most one. With two needed
        // and one staged, DescribeFood is given 1 and asks for 2 - 1 = 1 more.
        Guide.Text = selection.State == SelectState.AllSelected
            ? Translate.T("EquipmentMerge/Ready", GameValue.GetRarityTextFromTier(result.Tier).Trim())
            : DescribeFood(target, chosen: (selection.FoodA ?? selection.FoodB) is null ? 0 : 1);
    }

    /// <summary>A faint card of what the slot waits for.</summary>
    private static void ShowWanted(UniqueEquipmentCard_MergeCard slot, UniqueEquipmentSaveData target)
    {
        var food = MergeRule.FoodOf(target);
        // Without an ID any piece of the group will do, so the group's icon stands in for a
        // certain piece. The row can't be null in that case, because FoodKind.AnyOfGroup falls
        // back to a kind with an ID when there is none.
        var icon = food.ID is null ? CardFace.IconOf(target.Row!.GetEquipmentGroup()) : target.GetSpriteIcon();
        slot.Card.Show(icon, GameValue.ConvertTierToRarityIndex(food.Tier));
        slot.Card.Stars.Text = GameValue.ConvertToRomanNumeral(GameValue.GetSubTier(food.Tier));
        slot.Get<CanvasGroup>().Alpha = WantedAlpha;
    }

    /// <summary>
    /// The number in the text is what the rule needs less chosen. The merge view passes the count
    /// of available foods instead of staged ones, which gives how many the player lacks: a piece of
    /// tier 0 with one fitting other lacks 2 - 1 = 1.
    /// </summary>
    internal static string DescribeFood(UniqueEquipmentSaveData target, int chosen)
    {
        var food = MergeRule.FoodOf(target);
        var term = food.ID is null ? "EquipmentMerge/PickSameType" : "EquipmentMerge/PickSameCard";
        return Translate.T(term, MergeRule.Of(target.Tier).FoodCount - chosen, GameValue.GetRarityTextFromTier(food.Tier).Trim());
    }

    internal static MergeSlots Add(Pane parent)
    {
        var panel = Altar.Add(parent);
        var result = AddSlot(panel.Row("Above"), "Result", 210f);
        result.Card.Enabled = false;
        Kit.Icon(panel.Row("Between").Object, "Arrow", "ArrowUp", 54f);

        var row = panel.Row("Below");
        var target = AddSlot(row, "Target", 165f);
        Kit.Icon(row.Object, "Plus", "Plus", 54f);
        var (foodA, foodB) = (AddSlot(row, "FoodA", 150f), AddSlot(row, "FoodB", 150f));
        var slots = panel.Object.Add(new MergeSlots
        {
            Result = result,
            Target = target,
            FoodA = foodA,
            FoodB = foodB,
            FoodBDisabledBlock = Kit.Icon(foodB.Object, "Disabled", "Lock", 72f).At(Spot.Center).Object,
            Guide = panel.Text("", "Guide", Letters.Centered, Palette.Cream).Sized(860f, 90f),
            Gain = panel.Text("", "Gain", Letters.Small with { Align = TextAlign.Center }, Palette.Cream).Sized(860f, 108f),
        });
        // The event doesn't carry which slot was tapped, so a listener treats the three alike.
        foreach (var slot in new[] { target, foodA, foodB })
            slot.Card.OnClick.Add(slots.OnTapped.Invoke);
        return slots;
    }

    private static UniqueEquipmentCard_MergeCard AddSlot(Pane row, string name, float side)
    {
        var card = row.Card(name, side);
        // Show and ShowWanted fetch this group to set the alpha of the food slots, so it has to be
        // there before the first Show.
        card.Object.Add<CanvasGroup>();
        return card.Object.Add(new UniqueEquipmentCard_MergeCard(card) { EmptyLook = Palette.Slate });
    }
}
