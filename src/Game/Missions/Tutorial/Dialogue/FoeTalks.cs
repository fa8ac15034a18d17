using Velmoor.Game.Actors;
using Velmoor.Game.Attacks.Deaths;
using Velmoor.Game.Heroes;
using Velmoor.Game.Levels;
using Velmoor.Game.Levels.Spawns;
using Velmoor.Game.Missions.Records;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>
/// A foe who has something to say says it to the hero's face: when they meet, and when he is beaten, whatever the mission.
/// A pack speaks before it attacks, for nobody listens amid its shots, and a wave as it comes. In the next difficulty they may have other words.
/// </summary>
internal sealed class FoeTalks(TutorialManager manager, DialogueQueue dialogues)
{
    public const string Met = "FoeMet", Beaten = "FoeBeaten";

    private const float TalkDistance = 12f;
    private const float SecondsToBeSeen = 0.6f;
    private const float SecondsToBegin = 0.9f; // or he would greet the hero with a blow
    private const float SecondsToFlash = 0.12f; // so long the last blow takes his colours

    private int _lastBreaths;

    /// <summary>Somebody is beaten, and about to say his last words.</summary>
    public bool IsPending => _lastBreaths > 0;

    public void Meet(Enemy foe)
    {
        if ((!foe.IsEliteOrBoss && Enemy.AreaMode != GameMode.ClearWaves) || FindNews(Met, foe) is not [_, ..] news)
            return;

        foe.ActsFrom = Time.Now + SecondsToBegin;
        manager.Start(SpeakOnceNear(foe.Lease(), news));
    }

    /// <summary>Where others fight him already, the next pack says it.</summary>
    public void Meet(EnemySpawnPoint_ProjectBase camp)
    {
        if (!QuietMoment.IsHunted() && camp.Enemies.Select(foe => FindNews(Met, foe)).FirstOrDefault(news => news.Count > 0) is { } words)
            words.ForEach(dialogues.PlaySequenceNow);
    }

    public void Beat(Enemy foe)
    {
        if (foe.HasLostTarget || FindNews(Beaten, foe) is not [_, ..] news) // the hero may have left him to his poison
            return;

        news.ForEach(DialogueQueue.Owe);
        manager.Start(SpeakLastWords(news));
    }

    private static List<TutorialDialogueSequence> FindNews(string moment, Enemy foe)
    {
        if (Enemy.AreaMode is null or GameMode.EndlessDungeon)
            return [];

        var trigger = $"{moment}:{foe.CharacterData?.Key}:{(ChapterDifficulty)DifficultySystem.CurrentTier}";
        return TutorialDialogueSequence.BuildSequences(TutorialManager.Rows.Where(row =>
            row.MatchesTriggerKey(trigger) && TutorialSaveData.GetSave()?.HasPlayedDialogue(row.ResolvedSequenceKey) != true));
    }

    private IEnumerator<Wait> SpeakOnceNear(Lease<Enemy> lease, List<TutorialDialogueSequence> news)
    {
        yield return Wait.Seconds(SecondsToBeSeen);
        while (lease.TryGet(out var foe) && foe is { isAlerted: true, IsDead: false })
        {
            if (!BossFall.IsUnderway && PartyManager.Instance?.LeaderHeroPlayer is { } hero
                && Vector3.Distance(hero.Transform.Position, foe.Transform.Position) < TalkDistance)
            {
                news.ForEach(dialogues.PlaySequenceNow);
                yield break;
            }

            yield return Wait.Frame;
        }
    }

    private IEnumerator<Wait> SpeakLastWords(List<TutorialDialogueSequence> news)
    {
        _lastBreaths++;
        yield return Wait.Seconds(SecondsToFlash);
        _lastBreaths--;
        news.ForEach(dialogues.PlaySequenceNow);
    }
}
