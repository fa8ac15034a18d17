using Velmoor.Engine.Areas;
using Velmoor.Engine.Sound;
using Velmoor.Game.Actors.Bars;

namespace Velmoor.Game.Startup;

/// <summary>Plays the music of the title, then that of the land and, as long as he is there, that of a boss.</summary>
public sealed class Soundtrack : Component
{
    private const string Title = "music/Town"; // most go on from there to Mossgate, and hear no break

    private LastingSound? _music;
    private string _piece = "";

    protected override void OnDeactivated()
    {
        _music?.Stop();
        _piece = "";
    }

    protected override void OnFrameUpdate()
    {
        var piece = StatsBarBoss.IsBossFightActive ? "music/Fight" : AreaInPlay.Music;
        if (piece.Length == 0)
            piece = _piece.Length > 0 ? _piece : Title; // between two areas the last one lingers
        if (piece == _piece)
            return;

        _music?.Stop();
        _music = Audio.Start(piece);
        _piece = piece;
    }

    [Template("Music/Default")]
    private static void Build(SceneObject root) => root.Add<Soundtrack>();
}
