using Velmoor.Game.Levels;

namespace Velmoor.Game.Startup.Settings;

/// <summary>Starts the music with the first area.</summary>
public sealed class MusicManager : Component
{
    private const string DefaultMusicPath = "Music/Default";

    private SceneObject? _music;

    protected override void OnActivated() => LevelManager.OnDungeonCreated += SetMusic;

    protected override void OnDeactivated() => LevelManager.OnDungeonCreated -= SetMusic;

    private void SetMusic() => _music ??= Template.Named(DefaultMusicPath).Instantiate(Object);
}
