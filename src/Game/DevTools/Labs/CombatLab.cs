/*
 * Opens an arena for trying out combat and keeps one rooted foe under each status. OnCreated sets
 * up the hero and the foes, and a timer then runs KeepStatuses ten times a second to renew what
 * has run out.
 */
using Velmoor.Game.Actors;

namespace Velmoor.Game.DevTools.Labs;

/// <summary><c>combat-lab</c>: an armed hero beside the training dummy and an elite, and a foe under each of the nine statuses.</summary>
internal sealed class CombatLab : Component
{
    private static readonly string[] Statuses = ["Bleed", "Poison", "Ignite", "Stun", "Freeze", "Frost", "Fear", "Chill", "Slow"];

    private readonly List<Enemy> _patients = [];
    private HeroPlayer? _hero;

    protected override void OnCreated()
    {
        Arena.Open("CombatLab");
        _hero = Arena.AddHero("Aldren", new Vector3(0f, 0f, 1f), isUnlocked: true);
        Arena.AddFoe("TrainingScarecrow", new Vector3(1.8f, 0f, 1f));
        Arena.AddFoe("Duchess", new Vector3(-4f, 0f, 1f)).ApplyEffectDamage(50, _hero, this);
        for (var i = 0; i < Statuses.Length; i++)
        {
            // The first five stand at z 5.5 and the other four at z -3: index 0 is at x -4.2,
            // index 8 at x 2.1.
            var patient = Arena.AddFoe("OrcRecruit", new Vector3((i % 5 - 2) * 2.1f, 0f, i < 5 ? 5.5f : -3f), level: 20);
            patient.SetRoot(true);
            // Patients and statuses are paired by index, so the order of adding matters.
            _patients.Add(patient);
        }

        CallEvery(0.1f, 0.1f, KeepStatuses);
    }

    private void KeepStatuses()
    {
        // Dead patients are passed over and stay dead.
        foreach (var (patient, status) in _patients.Zip(Statuses).Where(pair => !pair.First.IsDead && !pair.First.HasStatus(pair.Second)))
        {
            // Healing at each renewal keeps harmful statuses from wearing the patient down over
            // many rounds.
            patient.Heal(patient.GetMaxHealth());
            patient.GrantBuff(status, _hero);
        }
    }

    [Template("combat-lab", Labels = "Scene")]
    private static void Build(SceneObject root) => root.Add<CombatLab>();
}
