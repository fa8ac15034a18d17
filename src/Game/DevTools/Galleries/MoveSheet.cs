/*
 * Places copies of one figure in a grid, each stopped at another moment of a move. BuildAll gives
 * a move one line of five moments and sets two moves beside each other; BuildAttack spreads a
 * single move over two lines of five.
 */
using Velmoor.Engine.Animation;

namespace Velmoor.Game.DevTools.Galleries;

/// <summary>All that somebody can do, frozen at several moments of each move.</summary>
internal static class MoveSheet
{
    private const int InARow = 5;

    public static void BuildAll(SceneObject root, string name)
    {
        // Leaves out the first state; the next line shows Default in five ways instead, by its x
        // and y values.
        var states = AnimatorController.Named(Stage.PlanOf(name).Moves ?? "Person").StatesOf(0).Skip(1);
        (string, float, float)[] ways = [("Default", 0f, 0f), ("Default", 0f, 0.4f), ("Default", 0f, 1f), ("Default", 0f, -1f), ("Default", 1f, 0f)];
        Build(root, name, [.. ways, .. states.Select(state => (state, 0f, 0f))], moments: InARow, rowsBeside: 2);
    }

    public static void BuildAttack(SceneObject root, string name) => Build(root, name, [("Attack", 0f, 0f)], moments: 2 * InARow, rowsBeside: 1);

    private static void Build(SceneObject root, string name, (string State, float X, float Y)[] moves, int moments, int rowsBeside)
    {
        var stage = new Stage(root);
        var plan = Stage.PlanOf(name);
        var gap = MathF.Max(plan.Reach * 1.7f, plan.Height * 0.8f);
        var count = moves.Length * moments;
        for (var i = 0; i < count; i++)
        {
            var (line, column) = (i / InARow, i % InARow);
            // The extra half column parts moves that share a row: with two beside each other, the
            // second begins at 5.5 gaps.
            var x = (line % rowsBeside * (InARow + 0.5f) + column) * gap;
            // The first lines get the largest z and stand at the back, so the sheet reads from top
            // to bottom.
            var z = (count / InARow / rowsBeside - line / rowsBeside) * plan.Height * 1.8f;
            var stand = stage.Put(name, new Vector3(x, 0f, z));
            stand.Transform.LocalAngles = new Vector3(0f, 130f, 0f);

            var (state, sideways, ahead) = moves[i / moments];
            var animator = stand.Get<Animator>();
            animator.Speed = 0f;
            animator.SetFloat("x", sideways);
            animator.SetFloat("y", ahead);
            // Takes the middle of equal slices: five moments give 0.1, 0.3, 0.5, 0.7 and 0.9.
            // Speed 0 holds the pose there.
            animator.Play(state, at: (i % moments + 0.5f) / moments);
        }

        stage.StepBack();
    }
}
