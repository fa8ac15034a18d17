/*
 * Brings a game from any state random play has left it in back to a hero who obeys the stick, then
 * compares the player's records with the database. Walk mends the line, lets go of all input and
 * repeats rounds of IsBackInPlay, each of which runs the game briefly, tests the stick and
 * otherwise tries to clear what is in the way. A screen saying that the account is deleted ends
 * the walk without the comparison. Failures are thrown as assertions, for the caller to record.
 */
using Velmoor.Engine.Input;
using Velmoor.Engine.Json;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.DevTools.Autoplay;
using Velmoor.Game.DevTools.Autoplay.Screens;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Gear.Records;
using Velmoor.Game.Heroes;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Items.Records;
using Velmoor.Game.Levels;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Tests.Missions;
using Velmoor.Game.Tests.Startup;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Restless;

/// <summary>
/// Proves that a player who has calmed down gets back into play: by the test player's hands, on a good line.
/// All that the player owns by then must be in the database.
/// </summary>
internal sealed class WayBack(GameHost game)
{
    /// <summary>
    /// Allowed once for the way back and once more for the flush.
    /// </summary>
    private const float SecondsAllowed = 240f;

    /// <summary>For the questions that Escape doesn't answer.</summary>
    private static readonly IReadOnlyList<string> Answers = ["Join", "Retry", "Continue", "Back"];

    private readonly Hands _hands = new();

    private static string Situation =>
        $"playing {MissionScene.IsPlaying}, in {LevelManager.Instance?.CurrentAreaData?.Key}, time scale {TimeScale.Current}, "
        + $"hero dead {PartyManager.Instance?.LeaderHeroPlayer?.IsDead}, a view open {UIController.HasOpenUI()}, "
        + $"in the middle {Hits.TopAt(new Vector2(Screen.Width, Screen.Height) / 2f)?.Object}, shown: "
        + string.Join(", ", Scene.Get<UIController>().Layers.SelectMany(layer => layer.Object.Children)
            .Where(view => view.Active).Select(view => view.Name));

    public void Walk()
    {
        var faults = HostedServices.Host.Faults;
        (faults.IsOffline, faults.LosesAnswers, faults.Delay) = (false, false, TimeSpan.Zero);
        // A stick or finger still held from random play would disturb the taps and the steering
        // below.
        Controls.ReleaseAll();

        // Unscaled time goes on while a view stops the game's time, so the limit is reached even
        // then.
        for (var end = Time.UnscaledNow + SecondsAllowed; !IsBackInPlay();)
        {
            if (Starting.Message == Translate.T("Account/Deleted")) // it says what to do
                return;
            if (Time.UnscaledNow > end)
                Assert.Fail($"There is no way back into play: {Situation}; {_hands}");
        }

        CheckStoredBelongings();
    }

    private void CheckStoredBelongings()
    {
        IEnumerable<ISaveDataInstance> records =
        [
            .. SaveHandler.GetAll<CurrencySaveData>(), .. SaveHandler.GetAll<RawItemSaveData>(), .. SaveHandler.GetAll<SkillSaveData>(),
            .. SaveHandler.GetAll<UniqueEquipmentSaveData>(), .. SaveHandler.GetAll<HeroSaveData>(), .. SaveHandler.GetAll<UpgradeSaveData>(),
        ];
        // The text is taken before the flush, because the records themselves may change while the
        // game runs on.
        var before = records.Select(record => (Record: record, Json: JsonFormat.Records.Write(record))).ToList();
        var flush = game.Await(SaveHandler.FlushPendingWritesAsync(), SecondsAllowed);
        Assert.True(flush.CompletedSuccessfully, $"The database refuses changes: {flush.Exception}");

        var account = game.Await(HostedServices.Database.Root().Child($"users/{SaveHandler.UserGuid}").ReadAsync());
        game.Step(); // a commit shows in the game a frame after it is stored
        // Gold that was 100 before the flush and is 120 now is skipped; if it is still 100, the
        // database must hold 100.
        foreach (var (record, json) in before.Where(held => held.Json == JsonFormat.Records.Write(held.Record))) // the game went on meanwhile
        {
            // Reading and writing the stored text again puts both sides in the same form, so that
            // only values can differ.
            var stored = JsonFormat.Records.Write(JsonFormat.Records.Read(account.Child(record.GetSavePath()).RawJson, record.GetType()));
            Assert.True(stored == json, $"{record.GetSavePath()} is {json} in the game and {stored} in the database");
        }
    }

    private bool IsBackInPlay()
    {
        game.Run(0.5f);
        // The order matters: FollowsStick needs a loaded level with a party, and an open view
        // would keep the hero from moving.
        if (MissionScene.IsPlaying && !UIController.HasOpenUI() && FollowsStick())
            return true;

        game.Await(_hands.AnswerInterruptionAsync());
        // The order of Answers decides when several can be touched: "Join" goes before "Back".
        if (Answers.FirstOrDefault(name => Taps.FindTouchable(name) is not null) is { } answer)
            game.Tap(answer);
        if (UIController.HasOpenUI())
            game.Push(Key.Escape);
        return false;
    }

    private bool FollowsStick()
    {
        // Three directions, because a wall may block the hero in one of them.
        foreach (var direction in (Vector3[])[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ])
        {
            // Looked up anew for each direction, since the hero may die during the run before.
            if (PartyManager.Instance!.LeaderHeroPlayer is not { IsDead: false } hero)
                return false;

            var start = hero.Transform.Position;
            Legs.Steer(direction);
            game.Run(0.3f);
            Legs.Steer(Vector3.Zero);
            // A hero who slid 0.2 along an obstacle hasn't passed, and the next direction is
            // tried.
            if (hero.Exists() && Vector3.Distance(hero.Transform.Position, start) > 0.5f)
                return true;
        }

        return false;
    }
}
