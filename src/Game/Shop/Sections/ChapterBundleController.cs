using Velmoor.Engine.Ui;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Records;
using Velmoor.Game.Levels.Rows;
using Velmoor.Game.Shop.Offers;
using Velmoor.Game.Shop.Views;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Shop.Sections;

/// <summary>Pages through the parcels of the lands whose waystone the player has reached. Without one, the section is gone.</summary>
public sealed class ChapterBundleController : SpecialBundleController
{
    public required SceneObject Body { get; init; }
    public List<ChapterUnlockRule> ChapterUnlockRules { get; set; } = [];

    internal static void Add(Pane page)
    {
        var section = page.Column("ShopMenu (ChapterBundle)");
        var body = section.Column("Body");
        body.Ribbon("Shop/Parcels");
        section.Object.Add(new ChapterBundleController
        {
            Body = body.Object,
            Card = OfferCard.AddWide(body, "Chapter_0_0", rarity: 2),
            PrevButton = body.Object.PagingButton(isNext: false).Object,
            NextButton = body.Object.PagingButton(isNext: true).Object,
            ChapterUnlockRules = [.. PopupBundleData.Shipped.Where(static offer => offer.RequireChapterWaystone).Select(ChapterUnlockRule.Of)],
        }).WireButtons();
    }

    protected override IEnumerable<string> GetUnlockedKeys() =>
        from rule in ChapterUnlockRules where rule.IsUnlocked(LevelSaveData.OfTier(rule.Difficulty)) select rule.IAPDataKey;

    protected override void ShowAny(bool hasPages) => (Body.Active, Get<Box>().IgnoresLayout) = (hasPages, !hasPages);

    /// <summary>The waystone that brings a parcel.</summary>
    public sealed record ChapterUnlockRule(int Difficulty, string AreaKey, int WaystoneIndexInArea, string IAPDataKey = "")
    {
        public static ChapterUnlockRule Of(PopupBundleData offer) =>
            new((int)offer.ChapterDifficulty, offer.AreaKey, offer.ChapterWaystoneIndexInArea, offer.IAPDataKey);

        public bool IsUnlocked(LevelSaveData? tierSave) =>
            tierSave?.KEY == LevelSaveData.KeyOf(Difficulty) && WaystoneIndexInArea >= 0 && AreaData.Find(AreaKey) is { HaveWaystone: true } area
            && DifficultySystem.HasReachedWaystone(tierSave, area.Key, WaystoneIndexInArea);
    }
}
