using Velmoor.Engine.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Settings;

/// <summary>The two volumes on the settings screen, each with a slider and a button that mutes it.</summary>
public sealed class AudioController : Component
{
    public required Slider MusicSlider { get; init; }
    public required Slider SfxSlider { get; init; }
    public required Image MusicIcon { get; init; }
    public required Image SfxIcon { get; init; }

    protected override void OnActivated()
    {
        MusicSlider.SetQuietly(AudioManager.MusicVolume);
        SfxSlider.SetQuietly(AudioManager.SFXVolume);
        RefreshView();
    }

    internal static void Add(Pane parent)
    {
        var (musicButton, music) = AddRow(parent, "Music", "Settings/Music");
        var (sfxButton, sfx) = AddRow(parent, "Sounds", "Settings/Sounds");
        var controller = parent.Object.Add(new AudioController
        {
            MusicSlider = music,
            SfxSlider = sfx,
            MusicIcon = musicButton.Object.GetInChildren<Image>(),
            SfxIcon = sfxButton.Object.GetInChildren<Image>(),
        });
        music.OnChanged.Wire(controller.SetMusicVolume);
        sfx.OnChanged.Wire(controller.SetSFXVolume);
        musicButton.OnClick.Wire(controller.ToggleMusic);
        sfxButton.OnClick.Wire(controller.ToggleSFX);
    }

    private static (Button Mute, Slider Slider) AddRow(Pane parent, string name, string term)
    {
        var row = parent.Row(name);
        row.Text(term).Sized(width: 190f);
        var slider = row.Slider("Volume");
        return (row.Button("Mute", "", Meaning.Plain, icon: "Sound").Sized(108f, 99f), slider);
    }

    private void SetMusicVolume(float volume)
    {
        AudioManager.Instance?.SetMusicVolume(volume);
        RefreshView();
    }

    private void SetSFXVolume(float volume)
    {
        AudioManager.Instance?.SetSFXVolume(volume);
        RefreshView();
    }

    private void ToggleMusic() => MusicSlider.Value = MusicSlider.Value == 0f ? 1f : 0f;

    private void ToggleSFX() => SfxSlider.Value = SfxSlider.Value == 0f ? 1f : 0f;

    private void RefreshView()
    {
        MusicIcon.Sprite = MusicSlider.Value == 0f ? "SoundOff" : "Music";
        SfxIcon.Sprite = SfxSlider.Value == 0f ? "SoundOff" : "Sound";
    }
}
