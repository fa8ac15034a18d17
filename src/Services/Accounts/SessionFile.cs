using System.Security.Cryptography;
using System.Text.Json;

namespace Velmoor.Services.Accounts;

/// <summary>
/// Keeps the sign-in over restarts. For a guest it is the only key to everything they have earned, so it is written
/// before the sign-in counts. A guest's key that is replaced or refused is kept beside it. Without a path it lives in memory.
/// </summary>
/// <param name="isSealed">
/// Lets only this user of this Windows read it. Not where the accounts lie in the same folder: players take that along to
/// another machine.
/// </param>
internal sealed class SessionFile(string? path, bool isSealed, Action<string> report)
{
    public bool WasDamaged { get; private set; }

    public Session? Read()
    {
        if (path is null || !File.Exists(path))
            return null;

        try
        {
            var content = File.ReadAllBytes(path);
            if (isSealed && OperatingSystem.IsWindows())
                content = ProtectedData.Unprotect(content, null, DataProtectionScope.CurrentUser);
            var kept = JsonSerializer.Deserialize<Kept>(content, ServiceJson.Options) ?? throw new JsonException();
            return new Session(new Account(kept.Id, kept.Email), kept.RefreshToken);
        }
        catch (Exception damage) when (damage is JsonException or CryptographicException)
        {
            WasDamaged = true;
            var aside = path + ".damaged";
            File.Move(path, aside, overwrite: true);
            report($"The sign-in can't be read and was set aside as {aside}.");
            return null;
        }
    }

    public void Write(Session session)
    {
        if (path is null)
            return;
        KeepGuestAside(path, unless: session.Account.Id);

        var kept = new Kept(session.Account.Id, session.Account.Email, session.RefreshToken);
        var content = JsonSerializer.SerializeToUtf8Bytes(kept, ServiceJson.Options);
        if (isSealed && OperatingSystem.IsWindows())
            content = ProtectedData.Protect(content, null, DataProtectionScope.CurrentUser);
        OwnFile.Write(path, content, isPrecious: true);
    }

    /// <param name="deletedAccount">The id of an account that the player has deleted. Any other guest's key is kept aside.</param>
    public void Delete(string? deletedAccount)
    {
        if (path is null)
            return;
        KeepGuestAside(path, unless: deletedAccount);
        File.Delete(path);
    }

    private void KeepGuestAside(string file, string? unless)
    {
        if (Read()?.Account is { IsGuest: true } guest && guest.Id != unless)
            File.Copy(file, $"{file}.guest-{Uri.EscapeDataString(guest.Id)}", overwrite: true);
    }

    private sealed record Kept(string Id, string? Email, string RefreshToken);
}
