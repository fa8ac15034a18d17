using Velmoor.Engine.Input;
using Velmoor.Game.Heroes;
using Velmoor.Game.Items;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Tests.Hud;
using Velmoor.Game.Tests.Startup;
using static Velmoor.Game.Tests.Missions.Deeds;

namespace Velmoor.Game.Tests.Missions;

/// <summary>No lesson traps anybody. In each case one mishap strikes at every step of one lesson, which must still come to its end.</summary>
public class LessonTrapTests
{
    private static readonly IReadOnlyDictionary<string, Lesson> Lessons = new Dictionary<string, Lesson>
    {
        ["walking"] = new(0, "dialogue hint", Button: null, () => Record.DragToMoveCompleted),
        ["upgrades"] = new(2, "dialogue Upgrades Buy Close", "Bar/Upgrades", () => Mission.ID == 3),
        ["skills"] = new(4, "dialogue Shop Open reward Close Skills Card Equip", "Bar/Shop",
            () => Record.EquipSkill102TutorialCompleted && Wallet.Amount(CurrencyType.SilverSkillKey) == 0),
        ["gear"] = new(6, "dialogue Shop Open reward Close Equipment GrannysQuilt Equip", "Bar/Shop",
            () => Record.EquipFirstEquipmentTutorialCompleted && Wallet.Amount(CurrencyType.SilverKey) == 0),
    };

    private static readonly IReadOnlyDictionary<string, Action<Pupil>> Mishaps = new Dictionary<string, Action<Pupil>>
    {
        ["has only keys"] = _ => { },
        ["presses anything"] = pupil => pupil.PressAnything(),
        ["presses Escape"] = pupil => pupil.Game.Push(Key.Escape),
        ["dies"] = _ => PartyManager.Instance!.LeaderHeroPlayer!.KillGameActor(null),
        ["loses the line"] = pupil => pupil.LoseLine(),
        ["closes the game"] = pupil => pupil.Restart(),
        ["plays elsewhere for a moment"] = pupil =>
        {
            pupil.Game.LoseAccount();
            pupil.Game.TakeAccountBack();
        },
    };

    public static MatrixTheoryData<string, string> Cases => new(Lessons.Keys, Mishaps.Keys);

    private static TutorialSaveData Record => TutorialSaveData.GetSave()!;

    [Theory]
    [MemberData(nameof(Cases))]
    public void The_player_can_go_on_whatever_happens_at_each_step(string name, string mishap)
    {
        var lesson = Lessons[name];
        using var pupil = new Pupil(lesson.Mission == 0 ? "quay" : $"mission:{lesson.Mission - 1}") { UsesKeys = mishap == "has only keys" };
        if (lesson.Mission > 0)
            Mission.SetToObjectiveReached();

        var struck = new List<string>();
        for (var (turn, idleTurns) = (0, 0); !lesson.IsLearnt() || !Pupil.IsFree; turn++)
        {
            Assert.True(turn < 600, $"Trapped at {Pupil.Step} after {string.Join(", ", struck)}");
            pupil.Wait();
            idleTurns = Pupil.Step is null ? idleTurns + 1 : 0;
            if (Pupil.Step is { } step && !struck.Contains(step))
            {
                struck.Add(step);
                Mishaps[mishap](pupil);
            }
            else if (idleTurns % 5 == 0) // without a step, the lesson gets a second to show its next one
            {
                if (idleTurns >= 15 && Pupil.IsFree && lesson.Button is not null)
                    pupil.TryTap(lesson.Button); // the lesson has let go, and the player takes it up again
                else
                    pupil.Obey();
            }
        }

        // Whoever comes back to the game with the chest already bought has nothing left to do in the shop.
        var skipsWayOut = lesson.Steps.Contains("reward") && mishap is "closes the game" or "plays elsewhere for a moment";
        Assert.Equal(skipsWayOut ? ["Close"] : [], lesson.Steps.Split(' ').Except(struck));
        Assert.True(pupil.Walk());
    }

    [Theory]
    [InlineData(2)] // the hand holds the game, but only once
    [InlineData(8)] // it comes back, but holds nothing
    public void Who_has_no_gold_for_the_upgrade_can_go_and_earn_it(int mission)
    {
        using var pupil = new Pupil($"mission:{mission}");
        Own(CurrencyType.Gold, 0);
        pupil.Game.FollowHand("Bar/Upgrades");
        pupil.Wait(5);
        pupil.Game.Push(Key.Escape);
        pupil.Wait(10);
        Assert.True(pupil.Walk());
    }

    /// <param name="Steps">Those that every player meets, by <see cref="Pupil.Step"/>.</param>
    /// <param name="Button">Where it goes on when nothing points.</param>
    private sealed record Lesson(int Mission, string Steps, string? Button, Func<bool> IsLearnt);
}
