using Velmoor.Game.Data;
using Velmoor.Game.Data.Columns;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Attacks.Rows;

/// <summary>One kind of attack: how hard it hits, what it is made of, how it feels.</summary>
[Table("AttackData")]
public sealed class AttackData : IGameData
{
    private IReadOnlyList<string>? _tags;

    public int ID { get; init; }
    public string Key { get; init; } = "";

    /// <summary>Elements, "MATK" for magic, and whatever abilities and damage texts ask for.</summary>
    public string Tags { get; init; } = "";

    /// <summary>Percent.</summary>
    public int StaggerRate { get; init; }

    [MadeFrom]
    public string HitFXPrefab { get; init; } = "";

    /// <summary>Tenths.</summary>
    public int Knockback { get; init; }

    public bool UseBulletDirection { get; init; }

    /// <summary>Its hits set off abilities.</summary>
    public bool CanProcAbility { get; init; }

    public float MinDamage { get; init; }
    public float MaxDamage { get; init; }

    /// <summary>An expression of what multiplies the damage.</summary>
    public string DamageMultiplier { get; init; } = "";

    public int PullForce { get; init; }
    public bool IsSkill { get; init; }

    /// <summary>Its kills and hits count for events that skills and designers wait for.</summary>
    public bool CanProcSkills { get; init; }

    /// <summary>Milliseconds between the hits of an attack that lasts.</summary>
    [Within(0)]
    public int TickRate { get; init; }

    /// <summary>All that stand in it are hit together.</summary>
    public bool AttackGroup { get; init; }

    public bool CannotCritical { get; init; }
    public bool IsProjectile { get; init; }

    /// <summary>Percent.</summary>
    [Within(0, 100)]
    public int ProcChance { get; init; }

    public int MusicNote { get; init; }
    public int AddMana { get; init; }

    /// <summary>Thousandths; 0 leaves the usual strength.</summary>
    public int CameraShakeAmplitude { get; init; }

    /// <summary>Milliseconds; 0 leaves the usual duration.</summary>
    public int CameraShakeDuration { get; init; }

    public bool AnimationPause { get; init; }

    [OneOf(typeof(HapticType))]
    public string Haptic { get; init; } = "";

    public float GetTickRate() => TickRate / 1000f;
    public float GetStaggerRate() => StaggerRate / 100f;
    public HapticType GetHapticType() => Names.Parse<HapticType>(Haptic);

    /// <summary>Whether one of the tags is this one, in any case.</summary>
    public bool HasTag(string? tag)
    {
        _tags ??= DelimitedStringParser.SplitEntries(Tags);
        for (var i = 0; i < _tags.Count; i++)
        {
            if (_tags[i].Equals(tag, StringComparison.OrdinalIgnoreCase))
                return true;
        }

        return false;
    }

    public bool RollProcChance() => Dice.Value <= ProcChance / 100f;
}
