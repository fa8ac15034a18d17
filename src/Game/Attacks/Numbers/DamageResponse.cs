using Velmoor.Game.Actors;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Analytics;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Attacks.Numbers;

/// <summary>A foe's damage numbers, and what the first lessons want to know of its being hurt.</summary>
public sealed class DamageResponse : DamageNumbers
{
    [KeyOf(typeof(CharacterData))] private const string Wolf = "Wolf";

    public EventList OnDamagedEvents { get; } = new();

    protected override void OnActivated() => GameActor.OnDamageTaken.Add(DoResponse);

    protected override void OnDeactivated()
    {
        GameActor.OnDamageTaken.Remove(DoResponse);
        base.OnDeactivated();
    }

    private void DoResponse(AttackMessage hit)
    {
        if (GameActor.IsDead)
            return;

        ShowDamageNumber(hit);
        if (GameActor is Enemy enemy)
        {
            GameAnalyticEventHandler.SendDesignEvent("FirstEnemyHurt");
            if (enemy.SourceKey == Wolf)
                TutorialSaveData.RecordFirstWolfHit();
        }

        OnDamagedEvents.Invoke();
    }
}
