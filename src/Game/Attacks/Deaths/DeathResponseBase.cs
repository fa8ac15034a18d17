using Velmoor.Game.Actors;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>Something that follows from a character's death. Several on one character run in the order in which they were added.</summary>
public abstract class DeathResponseBase : Component
{
    public required CharacterActor CharacterActor { get; init; }

    protected override void OnCreated() => CharacterActor.OnDeathEvent.Add(DoDeathAction);

    public static float GetExperienceGainPercent() => (PartyManager.Instance?.LeaderHeroPlayer).OwnStat("ExpGain");

    public static void GainPlayerExperience(CharacterActor killed)
    {
        if (PartySaveData.GetExistingPartySaveData() is { } party && killed.CharacterData is { } row)
            party.AddExperience(KillRewardRules.GetExperience(party.currentLevel, killed.level, row.BioMass, GetExperienceGainPercent()));
    }

    /// <summary>The potion and the scroll that anybody may leave behind.</summary>
    protected void RollDrops()
    {
        if (CharacterActor is not Enemy { CanDropItems: false })
            DropItemManager.RollDropItem(Transform.Position, CharacterActor);
    }

    /// <param name="attackInfo">The killing hit; null when there was none.</param>
    protected virtual void DoDeathAction(AttackMessage? attackInfo) { }
}

/// <summary>Marks the death of an elite, which pays and falls as any foe does.</summary>
public sealed class DeathResponse_Elite : DeathResponseBase;
