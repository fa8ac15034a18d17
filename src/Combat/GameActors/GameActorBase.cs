namespace QV.GameActors;

/// <summary>What the framework asks of a fighter, and the skills that are registered with it.</summary>
public abstract class GameActorBase : Actor
{
    private readonly Dictionary<string, List<IActorSkill>> _skills = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>The actor's stats; null until it is set up.</summary>
    public abstract CombatUnit? CombatUnit { get; protected set; }

    public abstract bool IsDead { get; protected set; }

    /// <summary>The actor this one works for, such as the hero of a weapon. An actor may name itself.</summary>
    public abstract GameActorBase? RuntimeOwner { get; }

    public abstract int GetMaxHealth();
    public abstract void SetToStun();
    public abstract void ClearStun();

    /// <param name="effect">What does the damage. A buff passes itself.</param>
    public abstract void ApplyEffectDamage(int amount, GameActorBase? sourceActor, object effect);

    public static bool IsAlive(IActorSkill? skill) => skill.Exists();

    public void RegisterSkill(IActorSkill? skill)
    {
        if (!skill.Exists() || string.IsNullOrWhiteSpace(skill.SkillKey))
            return;
        if (!_skills.TryGetValue(skill.SkillKey, out var sameKey))
            _skills[skill.SkillKey] = sameKey = [];
        if (!sameKey.Contains(skill))
            sameKey.Add(skill);
    }

    public void UnregisterSkill(IActorSkill? skill)
    {
        if (skill is null)
            return;
        foreach (var (key, sameKey) in _skills)
        {
            if (sameKey.Remove(skill) && sameKey.Count == 0)
                _skills.Remove(key);
        }
    }

    /// <summary>The one that registered first among those still alive.</summary>
    public IActorSkill? GetSkill(string? key)
    {
        if (string.IsNullOrWhiteSpace(key) || !_skills.TryGetValue(key, out var sameKey))
            return null;

        sameKey.RemoveAll(static skill => !skill.Exists());
        if (sameKey.Count > 0)
            return sameKey[0];
        _skills.Remove(key);
        return null;
    }

    public void ClearRegisteredSkills() => _skills.Clear();
}
