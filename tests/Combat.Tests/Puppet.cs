using Velmoor.Engine.Animation;

namespace QV.Tests;

/// <summary>An animator that can strike once and run on and on, each within a second.</summary>
public static class Puppet
{
    private static readonly AnimatorController Controller = AnimatorController.Read(
        """
        {
          "parameters": { "x": 0, "y": 0, "AnimSpeed": 1 },
          "layers": { "Base Layer": { "states": { "Attack": "Attack", "Run": "Run" } } }
        }
        """,
        """{ "Attack": { "seconds": 1 }, "Run": { "seconds": 1, "loops": true } }""");

    public static Animator New(SceneObject? on = null) => (on ?? new SceneObject("Puppet")).Add(new Animator { Controller = Controller });
}
