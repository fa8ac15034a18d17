/*
 * Breaks the data folder of a device before a start and checks the support code that comes out of
 * it. Enter starts a game on the test's one folder, so each call meets what the calls before it
 * left there.
 */
using Velmoor.Game.Save;
using Velmoor.Game.Startup;

namespace Velmoor.Game.Tests.Save;

public sealed class DeviceTroubleTests : IDisposable
{
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("velmoor");

    public void Dispose() => _folder.Delete(recursive: true);

    [Fact]
    public void A_damaged_sign_in_is_told_once_before_a_new_guest_is_made()
    {
        Assert.Null(Enter());
        foreach (var signIn in _folder.GetFiles("account-*.json", SearchOption.AllDirectories))
            File.WriteAllText(signIn.FullName, "{ half");

        Assert.Equal("DEVICE-SIGN-IN", Enter());
        Assert.Null(Enter());
    }

    [Fact]
    public void A_folder_that_takes_no_files_is_told_at_once()
    {
        // A file of that name keeps a directory from being made there.
        File.WriteAllText(Path.Combine(_folder.FullName, "services"), "a file where the folder should be");
        Assert.Equal("DEVICE-FOLDER", Enter());
    }

    /// <returns>The support code of a failed entry.</returns>
    private string? Enter()
    {
        using var game = new GameHost(new GameOptions { DataFolder = _folder.FullName });
        game.Await(SaveHandler.InitializeAsync(), withinSeconds: 1f);
        Assert.Equal(SaveHandler.IsInitialized, HostedServices.Accounts.Current is not null);
        // Gives a code for exactly one failure; none or several both come out as null.
        return SaveHandler.GetInitialLoadFailures() is [var failure] ? DatabaseFailures.GetDatabaseFailureSupportCode(failure.Exception) : null;
    }
}
