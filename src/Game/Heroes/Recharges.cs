using Velmoor.Game.Actors;

using SkillRuntimeSnapshot = QV.Skills.SkillRuntimeSnapshot;

namespace Velmoor.Game.Heroes;

/// <summary>
/// How far the skills and abilities of a hero have recharged. It outlasts all that is built anew, and goes on to the next leader.
/// So what he was without for a while, or now has from another piece, is no readier than it would be.
/// </summary>
internal sealed class Recharges
{
    private readonly Dictionary<int, (SkillRuntimeSnapshot State, float Time)> _bySkill = [];
    private readonly Dictionary<string, float> _abilityReadyTimes = [];

    /// <summary>Comes before any change of what he can cast.</summary>
    /// <returns>The skills that he has now, for <see cref="Restore"/>.</returns>
    public List<SkillControllerBase> Remember(HeroBase hero)
    {
        var skills = hero.AvailableSkillControllers();
        foreach (var skill in skills)
            _bySkill[skill.SkillData!.ID] = (skill.CaptureRuntimeState(), Time.Now);
        foreach (var (key, time) in hero.AbilityReadyTimes)
            _abilityReadyTimes[key] = time;
        return skills;
    }

    /// <param name="hero">After the change.</param>
    /// <param name="kept">Skills that know their own state, and may be in the middle of a cast.</param>
    public void Restore(HeroBase hero, List<SkillControllerBase> kept)
    {
        foreach (var skill in hero.AvailableSkillControllers().Except(kept))
        {
            if (_bySkill.TryGetValue(skill.SkillData!.ID, out var known))
                skill.RestoreRuntimeState(known.State, known.Time);
        }

        // An ability may have begun to rest when it was granted anew
        foreach (var (key, time) in _abilityReadyTimes)
            hero.AbilityReadyTimes[key] = MathF.Max(time, hero.AbilityReadyTimes.GetValueOrDefault(key));
    }
}
