using System.Net;
using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Save;
using Velmoor.Game.Startup;
using Velmoor.Game.Startup.Accounts;
using Velmoor.Game.Startup.Profile;
using Velmoor.Game.Startup.Rating;
using Velmoor.Game.Startup.Records;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Tests.Startup;

public sealed class SettingsTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    private GameOptions Device => new() { DataFolder = _folder.FullName };

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void Settings_and_a_new_name_hold_over_a_restart()
    {
        using (var game = OpenSettings(MissionScene.Play(2, Device)))
        {
            foreach (var control in (string[])["Music/Mute", "FrameRate", "CameraShake", "Haptics", "Rename"])
                game.Tap(control);
            game.Run(0.5f);
            foreach (var name in (string[])["<b>Mira", " "])
            {
                var input = game.Get<NameChangeView>().NameInputField;
                input.Activate();
                input.Text = name;
                input.EndEdit();
            }

            Assert.Equal(Translate.T("HintMessage/InvalidName"), game.Get<HintMessage>().Message);
            Assert.All(Scene.FindAll<PlayerNameText>(), text => Assert.Equal("<b>Mira", text.Get<Label>().Layout.Text));
        }

        using (var game = OpenSettings(MissionScene.Play(2, Device)))
        {
            Assert.Equal((0f, 1f), (Audio.FindBus("bus:/Music")!.Volume, Audio.FindBus("bus:/SFX")!.Volume));
            Assert.Equal("SoundOff", game.Get<AudioController>().MusicIcon.Sprite);
            Assert.Equal((30, false, true), (Time.TargetFrameRate, SettingView.IsCameraShakeEnabled(), game.Get<SettingView>().Haptics.IsOn));
            Assert.Equal("<b>Mira", PlayerSaveData.GetPlayerSaveData()!.playerName);
        }
    }

    [Fact]
    public void A_held_button_deletes_save_and_sign_in_and_can_be_held_again_after_a_failure()
    {
        string first;
        using (var game = OpenSettings(MissionScene.Play(2, Device)))
        {
            first = SaveHandler.UserGuid;
            HostedServices.Host.Faults.Refusal = HttpStatusCode.BadRequest;
            game.Expect("Failed to delete account");
            Hold(game, until: () => Scene.Find<HintMessage>() is not null);
            Assert.False(AccountSessionManager.AreWritesSuspended || game.Get<UIController>().GeneralBlackScreen.Active);

            HostedServices.Host.Faults.Refusal = null;
            Hold(game, until: () => game.WantsToQuit);
            Assert.Null(HostedServices.Accounts.Current);
        }

        using (Starting.Playing(Device))
            Assert.True(GameManager.Instance!.isNewSave && SaveHandler.UserGuid != first);

        static void Hold(GameHost game, Func<bool> until)
        {
            game.Press("DeleteAccount");
            Assert.Equal($"Let go to keep your game: level {PartySaveData.PlayerLevel}, quest 3", game.Get<DeleteAccount>().FillBar.Caption.Text);
            game.RunUntil(until, withinSeconds: 10f);
            Controls.ReleaseAll();
            game.Step();
        }
    }

    [Theory]
    [InlineData("Mira", "en", true)]
    [InlineData("Killian Cassidy", "en", true)]
    [InlineData("Harshit Siriporn", "en", true)]
    [InlineData("Pornthip Salopek", "en", true)]
    [InlineData("Corporal Tsipora", "pt", true)]
    [InlineData("Bullshit King", "en", false)]
    [InlineData("", "en", false)]
    [InlineData("Mira 🦊", "en", true)]
    [InlineData("🦊 🦊", "en", false)] // others may see nothing of it
    [InlineData("F u c k", "en", false)]
    [InlineData("Ki11ing Myself", "en", false)]
    [InlineData("FACES.COM/mira", "en", false)]
    [InlineData("kkkk", "en", false)]
    [InlineData("kkkk", "pt", true)]
    public void The_filter_refuses_names_that_hurt_or_lead_elsewhere(string name, string language, bool isAccepted) =>
        Assert.Equal(isAccepted, NameFilter.Current.Accepts(name, language));

    [Theory]
    [InlineData(12f, 55f, null, 60, true)]
    [InlineData(12f, 50f, null, 30, false)]
    [InlineData(9f, 60f, null, 30, false)] // too short to tell
    [InlineData(12f, 20f, 60, 60, false)] // the player has chosen
    public void The_tutorial_measures_which_frame_rate_the_device_keeps(float seconds, float fps, int? chosen, int kept, bool shakes)
    {
        using var game = new GameHost();
        if (chosen is { } choice)
            FpsPreference.SetPreferredFps(choice);
        FpsPreference.ApplyPreferredFps();
        FpsPreference.BeginTutorialFpsEvaluation("TutorialMap");
        Assert.Equal(60, Time.TargetFrameRate);
        FpsPreference.RecordTutorialFpsFrame(1.5f); // a hitch
        for (var frame = 0; frame < seconds * fps; frame++)
            FpsPreference.RecordTutorialFpsFrame(1f / fps);
        FpsPreference.TryApplyAutomaticFpsAfterTutorial("TutorialMap", "Area0");
        Assert.Equal((kept, kept, shakes), (Time.TargetFrameRate, FpsPreference.GetPreferredFps(), SettingView.IsCameraShakeEnabled()));
    }

    [Theory]
    [InlineData("FiveStar", true)]
    [InlineData("OtherStar", false)]
    [InlineData(null, false)] // Escape
    public void Any_answer_ends_the_asking_at_that_moment_and_five_stars_at_all(string? button, bool endsAll)
    {
        using var game = new GameHost();
        game.Instantiate("GameUi");
        RatingView.Open("FirstBossDefeated");
        game.Get<RatingView>().AndroidURL = ""; // no browser opens here
        game.Run(0.5f);
        if (button is null)
            game.Push(Key.Escape);
        else
            game.Tap(button);
        game.Run(0.5f);
        Assert.Equal((true, endsAll), (RatingView.HasAnswered("FirstBossDefeated"), RatingView.HasAnswered("NorthernForest")));
        Assert.Equal(endsAll, UIController.IsShowing("PauseView"));
    }

    private static GameHost OpenSettings(GameHost game)
    {
        SettingView.Open();
        game.Run(0.5f);
        return game;
    }
}
