namespace Velmoor.Game.Tests;

/// <summary>Keeps an account from one start of the game to the next.</summary>
internal sealed class AccountFolder : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    public GameOptions Options => new() { DataFolder = _folder.FullName };

    public void Dispose() => _folder.Delete(recursive: true);
}
