using System.Reflection;
using Velmoor.Game.Startup;

namespace Velmoor.Game.DevTools.WaysIn;

/// <summary>
/// Lists a screen under <c>./play --scene screen:NAME</c>, and in the test that looks at all screens. It marks a static method
/// without arguments that opens the screen as the game does, after giving the account what the screen needs.
/// </summary>
/// <example><c>[ScreenScene("settings")] private static void Open() => UIController.PopupUI(...);</c></example>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ScreenSceneAttribute(string name) : Attribute
{
    public string Name => name;

    /// <summary>The main mission at which the account stands. The test starts one game for each that is named, so few is quick.</summary>
    public int Mission { get; init; } = 20;
}

/// <summary>A screen that can be looked at by its name.</summary>
public sealed record ScreenScene(string Name, int Mission, Action Open)
{
    public static IEnumerable<ScreenScene> All =>
        from method in Marked.Methods<ScreenSceneAttribute>()
        let mark = method.GetCustomAttribute<ScreenSceneAttribute>()!
        orderby mark.Name
        select new ScreenScene(mark.Name, mark.Mission, method.CreateDelegate<Action>());

    [TemplateFamily]
    private static IEnumerable<Template> Templates() =>
        All.Select(screen => new Template($"screen:{screen.Name}", screen.Build, "Scene", BootScene.Label));

    internal void Build(SceneObject root)
    {
        MissionScene.Build(root, Mission);
        root.Add(new Opener { Screen = this });
    }

    private sealed class Opener : Component
    {
        public required ScreenScene Screen { get; init; }

        protected override void OnFrameUpdate()
        {
            if (!MissionScene.IsPlaying)
                return;
            Enabled = false;
            Screen.Open();
        }
    }
}
