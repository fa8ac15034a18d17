using Velmoor.Engine.Ui;
using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Telegraphs;
using Velmoor.Game.Levels;
using Velmoor.Game.Ui.Following;

namespace Velmoor.Game.Hud;

/// <summary>Makes a piece of the HUD pale while a foe who is after the hero, or a warning, lies below it.</summary>
internal sealed class StepBackInFight : Component
{
    private const float Paleness = 0.35f;
    private const float Seconds = 0.4f;
    private const float SecondsBetweenLooks = 0.2f; // at all foes and warnings
    private const float SecondsToStay = 1f; // or it would blink at each foe who runs through below it
    private const float FoeHeight = 1.5f;
    private const float BossHeight = 3f;

    private float _paleUntil;
    private float _nextLookAt;

    public required CanvasGroup Group { get; init; }

    /// <summary>Foes come from there. So it is pale over those who wait, too, and in an upright window while the hero runs or fights.</summary>
    public required bool IsAtSide { get; init; }

    protected override void OnFrameUpdate()
    {
        if (!Group.Interactable) // a boss hides them altogether
            return;
        if (Time.UnscaledNow >= _nextLookAt)
        {
            _nextLookAt = Time.UnscaledNow + SecondsBetweenLooks;
            if (IsInTheWay())
                _paleUntil = Time.Now + SecondsToStay;
        }

        Group.Alpha = Math.Clamp(Group.Alpha + (Time.Now < _paleUntil ? -Time.Delta : Time.Delta) / Seconds, Paleness, 1f);
    }

    /// <param name="isForTaps">A finger that slips there still means the button. Elsewhere, whoever drags means to walk.</param>
    public static void AddTo(SceneObject piece, bool isAtSide = false, bool isForTaps = false)
    {
        piece.Add(new StepBackInFight { Group = piece.GetOrAdd<CanvasGroup>(), IsAtSide = isAtSide });
        if (!isForTaps)
            piece.Add(new WalkByDragging());
    }

    private bool IsInTheWay() => IsOverFoe() || IsOverWarning()
        || (IsAtSide && !Canvas.IsWindowWide && (Turns.IsHeroOnHisWay || QuietMoment.IsHunted()));

    private bool IsOverFoe()
    {
        var foes = Scene.InPlay<Enemy>();
        for (var i = 0; i < foes.Count; i++)
        {
            var height = foes[i] is Boss ? BossHeight : FoeHeight;
            if (foes[i] is { IsDead: false } foe && (foe.isAlerted || foe is Boss || IsAtSide)
                && IsOver(foe.Transform.Position, foe.Transform.Position + Vector3.UnitY * height, height / 2f))
                return true;
        }

        return false;
    }

    private bool IsOverWarning()
    {
        var warnings = Scene.InPlay<DynamicAttackIndicataor_Sphere>();
        for (var i = 0; i < warnings.Count; i++)
        {
            var (middle, radius) = (warnings[i].Transform.Position, warnings[i].Radius);
            if (IsOver(middle - Vector3.UnitZ * radius, middle + Vector3.UnitZ * radius, radius))
                return true;
        }

        return false;
    }

    /// <param name="aside">Metres to either side.</param>
    private bool IsOver(Vector3 foot, Vector3 head, float aside) =>
        ScreenSpaceUIReferences.Instance is { } references
        && references.Locate(foot - Vector3.UnitX * aside) is { } from && references.Locate(head + Vector3.UnitX * aside) is { } to
        && !Box.Of(Object).RectIn(references.MainCanvas).Overlap(Rect.Between(from.X, from.Y, to.X, to.Y)).IsEmpty;
}
