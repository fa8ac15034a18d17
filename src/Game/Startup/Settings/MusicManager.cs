namespace Velmoor.Game.Startup.Settings;

/// <summary>Starts the music with the title, where players look for its volume.</summary>
public sealed class MusicManager : Component
{
    private const string DefaultMusicPath = "Music/Default";

    protected override void OnStarted() => SetMusic();

    private void SetMusic() => Template.Named(DefaultMusicPath).Instantiate(Object);
}
