using Velmoor.Game.Actors;

using SkillRuntimeSnapshot = QV.Skills.SkillRuntimeSnapshot;

namespace Velmoor.Game.Heroes;

/// <summary>The cooldowns of the party's skills and abilities, so that another leader, or the same one built anew, finds them no readier.</summary>
internal sealed class Recharges
{
    private readonly Dictionary<int, (SkillRuntimeSnapshot State, float Time)> _bySkill = [];
    private readonly Dictionary<string, float> _abilityReadyTimes = [];

    public void Remember(HeroBase hero)
    {
        foreach (var skill in hero.AvailableSkillControllers())
            _bySkill[skill.SkillData!.ID] = (skill.CaptureRuntimeState(), Time.Now);
        foreach (var (key, time) in hero.AbilityReadyTimes)
            _abilityReadyTimes[key] = time;
    }

    public void Restore(HeroBase hero)
    {
        foreach (var (key, time) in _abilityReadyTimes)
            hero.AbilityReadyTimes[key] = time;
        foreach (var skill in hero.AvailableSkillControllers())
        {
            if (_bySkill.TryGetValue(skill.SkillData!.ID, out var known))
                skill.RestoreRuntimeState(known.State, known.Time);
        }
    }

    public void Forget()
    {
        _bySkill.Clear();
        _abilityReadyTimes.Clear();
    }
}
