using Velmoor.Engine.Ui;

namespace Velmoor.Game.Tests.DevTools;

public class LabAtWork
{
    /// <summary>Blows, buffs, shots and leaps all depend on animations, time and ground: here they work together.</summary>
    [Fact]
    public void The_combat_lab_shows_all_it_promises()
    {
        using var game = new GameHost(new GameOptions { Begin = _ => Scene.Load("combat-lab") });
        var missing = new HashSet<string>("Dodged Blocked Ignite Poison Bleed Freeze Stun Single Fan Radial Scatter Dash Jump Warp".Split(' ')) { "Shield -25" };
        game.RunUntil(() =>
        {
            missing.ExceptWith(Scene.FindAll<Label>().Select(label => label.Text));
            return missing.Count == 0;
        }, withinSeconds: 40f, "All that the lab shows");
    }
}
