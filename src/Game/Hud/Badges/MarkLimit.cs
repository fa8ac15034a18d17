namespace Velmoor.Game.Hud.Badges;

/// <summary>Lets at most four marks beckon on the HUD at a time. Whoever has seen to one finds the next.</summary>
internal sealed class MarkLimit : Component
{
    private const int Most = 4;

    private SceneObject[] _marks = [];

    /// <summary>What may lapse comes first, then the most useful.</summary>
    public required MissionLockedMenuButton[] Buttons { get; init; }

    protected override void OnStarted() => _marks = Array.ConvertAll(Buttons, static button => button.Object.FindChild(MenuBadges.Name)!);

    protected override void OnLateFrameUpdate()
    {
        var left = Most;
        for (var i = 0; i < _marks.Length; i++)
        {
            if (!Buttons[i].Object.Active || Buttons[i].IsMissionLocked)
                continue;

            var count = CountWaiting(_marks[i].Children);
            _marks[i].Active = count <= left;
            left -= count <= left ? count : 0;
        }
    }

    private static int CountWaiting(IReadOnlyList<SceneObject> marks)
    {
        var count = 0;
        for (var i = 0; i < marks.Count; i++)
            count += marks[i].Active ? 1 : 0;
        return count;
    }
}
