using QV.GameData;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;

namespace QV.Skills;

/// <summary>A skill as designers write it: what it costs and how long it takes. Times are in milliseconds.</summary>
public class SkillData : IGameData
{
    public int ID { get; init; }
    public string Key { get; init; } = "";
    public bool CanDodgeCancel { get; init; }
    public bool CanCastWithoutTarget { get; init; }

    /// <summary>How often it can be cast in a row; 0 sets no limit.</summary>
    public int CastCount { get; init; }

    /// <summary>Casts come back one by one. The tables spell it so.</summary>
    public bool RechagesCastCountCharges { get; init; }

    /// <summary>They come back all at once.</summary>
    public bool RechargeCountToMax { get; init; }

    public int StaminaCost { get; init; }
    public int ManaCost { get; init; }
    public int Cooldown { get; init; }

    /// <summary>0: the cast lasts until somebody ends it.</summary>
    public int CastDuration { get; init; }

    public string IconPath { get; init; } = "";
    public string PrefabPath { get; init; } = "";

    public float GetCooldown() => Cooldown / 1000f;
    public float GetCastDuration() => CastDuration / 1000f;
    public IconSprite? GetIcon() => Icons.Find("SkillIcons/" + IconPath);
}
