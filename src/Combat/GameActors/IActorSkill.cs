namespace QV.GameActors;

/// <summary>A skill that its actor can be asked for by key.</summary>
public interface IActorSkill
{
    string SkillKey { get; }
}
