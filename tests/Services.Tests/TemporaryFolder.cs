/*
 * Makes a uniquely named folder for a test and deletes it with its contents afterwards.
 */
namespace Velmoor.Services.Tests;

public sealed class TemporaryFolder : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    public string File(string name) => Path.Combine(_folder.FullName, name);

    public void Dispose() => _folder.Delete(recursive: true);
}
