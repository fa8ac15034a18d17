using Velmoor.Game.CoreRunes;
using Velmoor.Game.Data;
using Velmoor.Game.DevTools;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Rows;
using Velmoor.Game.Items;
using Velmoor.Game.Items.Rows;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Tests.Restless;

/// <summary>Whatever a player does, no error is logged, no amount turns negative, and the way back into play stays open.</summary>
public class RestlessPlayerTests(ITestOutputHelper output)
{
    private const int FramesInSpell = 5000;
    private const int NewPlayer = -1;
    private const string Fortune = "Gold(5000000);Gems(20000);SilverKey(30);MagicKey(30);RecipeToken(9);RandomUpgradeMaterial(2000)";

    /// <summary>Main missions: the lessons, then some of each act and difficulty. A seed takes them in turn.</summary>
    private static readonly IReadOnlyList<int> Starts = [NewPlayer, 1, 2, 4, 6, 8, 11, 20, 29, 45, 70, 91, 120, 160, 189, 206, 330];

    [Theory]
    [InlineData(3)]
    [InlineData(26)]
    public void A_short_run_breaks_nothing(int seed) => Assert.Null(Play(seed, spells: 1).Fault);

    /// <summary>RESTLESS_SEEDS=7-7 plays one game again, and other ranges share the work among processes.</summary>
    [Fact(Explicit = true)]
    public void Ten_million_frames_break_nothing()
    {
        var range = Array.ConvertAll((Environment.GetEnvironmentVariable("RESTLESS_SEEDS") ?? "1-500").Split('-'), int.Parse);
        var (allFrames, faults) = (0L, 0);
        for (var seed = range[0]; seed <= range[1]; seed++)
        {
            var (frames, fault) = Play(seed, spells: 4);
            allFrames += frames;
            faults += fault is null ? 0 : 1;
            output.WriteLine($"seed {seed}: {frames} frames, {allFrames} in all. {fault}");
        }

        Assert.Equal(0, faults);
    }

    private static void GiveFortune()
    {
        GetItemHandler.GetItemsFromCodeSilently(GetItemsData.FetchGetItemList(Fortune));
        foreach (var material in GameDataManager.Instance.GetAllGameData<RawItemData>()!.Where(row => !CoreRuneFeature.IsMaterialId(row.ID)))
            ItemSystem.GetRawItem(material.ID, Dice.Range(1, 60));
        foreach (var piece in GameDataManager.Instance.GetAllGameData<EquipmentData>()!.Where(_ => Dice.Range(0, 8) == 0))
        {
            for (var i = 0; i < 4; i++) // enough to merge
                Wardrobe.Give(piece.Key);
        }
    }

    /// <summary>Every second player is rich, and gets to see what lies behind the prices.</summary>
    private static (int Frames, string? Fault) Play(int seed, int spells)
    {
        var start = Starts[seed % Starts.Count];
        var options = new GameOptions { Seed = seed };
        var game = start == NewPlayer ? new GameHost(options with { Begin = _ => Scene.Load(BootScene.Name) }) : MissionScene.Play(start, options);
        var (player, wayBack) = (new RestlessPlayer(game, seed), new WayBack(game));
        var failure = Record.Exception(() =>
        {
            if (seed % 2 == 0 && start != NewPlayer)
                GiveFortune();
            for (var spell = 0; spell < spells && !game.WantsToQuit; spell++)
            {
                player.Play(FramesInSpell);
                if (!game.WantsToQuit)
                    wayBack.Walk();
            }
        });
        var frames = Time.Frame;
        var failureAtEnd = Record.Exception(game.Dispose);
        return (frames, (failure ?? failureAtEnd) is { } fault ? $"From mission {start}: {fault}\n{player.LastDeeds}" : null);
    }
}
