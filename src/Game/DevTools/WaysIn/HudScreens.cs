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

    [ScreenScene("new-function")]
    private static void OpenNewFunction() => Announce(difficultyTier: -1, "Skills");

    [ScreenScene("new-difficulty")]
    private static void OpenNewDifficulty() => Announce(difficultyTier: 1, "Nightmare unlocked");

    private static void Announce(int difficultyTier, string title) => Template.Named(nameof(PopUPMenuUI_NewFunctionUnlock))
        .Instantiate(UIController.GetRectTransformWithLayer(UILayers.Overlays)).Get<PopUPMenuUI_NewFunctionUnlock>()
        .Initialize("Skills", title, Menu.SkillsButton.Box, difficultyTier);
}
