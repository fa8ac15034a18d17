using Velmoor.Engine.Drawing.Effects;
using Velmoor.Game.Actors;
using Velmoor.Game.Analytics;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Attacks.Deaths;

/// <summary>A character falls: nobody aims at it any more, it plays its death, and may leave a potion behind.</summary>
public sealed class DeathResonse_Common : DeathResponseBase
{
    private const int OnboardingKills = 7;
    private const float ExplosionSeconds = 3f;

    public EventList OnDeathEvents { get; } = new();

    /// <summary>Takes the place of the body at once. Without one the body stays where it fell.</summary>
    public Template? DeathExplosionTemplate { get; set; }

    /// <summary>Plays on the body while it falls.</summary>
    public ParticleSystem? BloodTrailPFX { get; set; }

    protected override void OnActivated()
    {
        BloodTrailPFX?.Stop();
        CharacterActor.animator.Play(CharacterActor.ANIMSTATENAME_DEFAULT);
        CharacterActor.SetViewToDefault();
    }

    protected override void DoDeathAction(AttackMessage? attackInfo)
    {
        GameActorContainer.UnRegister(CharacterActor);
        BloodTrailPFX?.Play();
        CharacterActor.animator.Play(CharacterActor.ANIMSTATENAME_DEATH);
        if (CharacterActor is Enemy)
            CountOnboardingKill();
        RollDrops();
        OnDeathEvents.Invoke();
        if (DeathExplosionTemplate is null)
            return;

        PoolingSystem.PlayEffect(DeathExplosionTemplate, Transform.Position, ExplosionSeconds);
        PoolingSystem.Instance.ReturnObjectToPool(Object, 0f, childOfPoolingSystem: false);
    }

    private static void CountOnboardingKill()
    {
        if (TutorialSaveData.GetSave() is not { KillCount: < OnboardingKills, OnboardingCompleted: false } tutorial)
            return;

        tutorial.AddKillCount();
        if (tutorial.KillCount == OnboardingKills)
            GameAnalyticEventHandler.SendDesignEvent("7thEnemyDeath");
    }
}
