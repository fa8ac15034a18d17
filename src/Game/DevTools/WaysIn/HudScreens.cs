/*
 * Opens the screens reached from the menu bar. Upgrades and skills go through a click on the real
 * menu button, so they open just as they do for a player, and the menu must exist first. The
 * others open a view or template directly, and Announce fills the unlock notice for both of its
 * scenes.
 */
using Velmoor.Game.Data;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Heroes.Rows;
using Velmoor.Game.Heroes.Views.Party;
using Velmoor.Game.Heroes.Views.Skills;
using Velmoor.Game.Hud;
using Velmoor.Game.Hud.Unlocks;
using Velmoor.Game.Ui;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The screens of the menu bar: upgrades, skills and heroes.</summary>
internal static class HudScreens
{
    private static MenuButtonsManager Menu => MenuButtonsManager.Instance!;

    [ScreenScene("upgrades")]
    private static void OpenUpgrades() => Menu.StatsButton.Click();

    [ScreenScene("skills")]
    private static void OpenSkills() => Menu.SkillsButton.Click();

    [ScreenScene("skill")]
    private static void OpenSkill() => UIController.PopupUI(Template.Named("SkillDetailCard"), UILayers.Details)!
        .Get<SkillCard_DetailView>().BindDetail(GameDataManager.Instance.GetGameDataWithKey<SkillData>("Stomp")!, isPreview: false);

    [ScreenScene("heroes")]
    private static void OpenHeroes() => PartyView.Open()?.ConfigureInitialPreviewHero(1);

    /// <summary>He has just joined, and another wears all the clothes.</summary>
    [ScreenScene("new-hero")]
    private static void WelcomeHero()
    {
        // The party view opens with hero 1 in preview while he may still be locked. Unlocking him
        // afterwards makes him join in front of the open screen.
        OpenHeroes();
        HeroSaveData.UnlockHero(1);
    }

    [ScreenScene("new-function")]
    private static void OpenNewFunction() => Announce(difficultyTier: -1, "Skills");

    [ScreenScene("new-difficulty")]
    private static void OpenNewDifficulty() => Announce(difficultyTier: 1, "Nightmare unlocked");

    /// <summary>
    /// A new function passes -1, having no difficulty to announce, and a new difficulty passes its
    /// tier, 1. Both point at the skills button, whose box must therefore be there.
    /// </summary>
    private static void Announce(int difficultyTier, string title) => Template.Named(nameof(PopUPMenuUI_NewFunctionUnlock))
        .Instantiate(UIController.GetRectTransformWithLayer(UILayers.Overlays)).Get<PopUPMenuUI_NewFunctionUnlock>()
        .Initialize("Skills", title, Menu.SkillsButton.Box, difficultyTier);
}
