namespace Velmoor.Game.Actors.Enemies;

/// <summary>A steep curve of experience by the levels of hero and foe. Kills pay by a gentler one of their own.</summary>
public static class EnemyExperience
{
    public static int CalculateExperienceAward(int baseXp, int heroLevel, int enemyLevel)
    {
        if (baseXp < 1)
            return 0;

        var lead = heroLevel - enemyLevel;
        var factor = lead switch
        {
            < 1 => Math.Clamp(1f - 0.1f * lead, 0f, 3f),
            > 4 => 0.0001f,
            _ => MathF.Max(MathF.Exp(-0.3684f * lead * lead), 0.0001f),
        };
        return Math.Max((int)MathF.Round(factor * baseXp * GetHighLevelPenaltyFactor(heroLevel)), 1);
    }

    public static float GetHighLevelPenaltyFactor(int heroLevel) => heroLevel < 30 ? 1f : MathF.Max(1f - (heroLevel - 29) * 0.05f, 0.05f);
}
