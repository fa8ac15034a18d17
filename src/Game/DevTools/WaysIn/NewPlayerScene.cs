/*
 * Boots the game and enters it without a tap: when the server check reports that it is completed,
 * Enter starts loading the save data.
 */
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.ServerGate;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>The game's first picture, without a hand to press Start: <c>./play --scene quay</c>.</summary>
internal sealed class NewPlayerScene : Component
{
    protected override void OnActivated() => ServerStatusChecker.OnServerCheckUpCompleted += Enter;

    protected override void OnDeactivated() => ServerStatusChecker.OnServerCheckUpCompleted -= Enter;

    private void Enter() => GameManager.LoadFirebaseSaveData().Forget();

    [TemplateFamily]
    private static IEnumerable<Template> All() => [new Template("quay", Build, "Scene", BootScene.Label)];

    private static void Build(SceneObject root)
    {
        root.Add<NewPlayerScene>();
        // The root must outlive scene loads, or this component and its handler could be gone
        // before the check completes.
        root.SurvivesSceneLoads = true;
        Template.Named(BootScene.Name).Instantiate(root);
    }
}
