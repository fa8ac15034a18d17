using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Velmoor.Services.Accounts;

/// <summary>
/// Keeps the sign-in over restarts. For a guest it is the only key to everything they have earned, so it is written
/// before the sign-in counts, and a second copy lies in another folder. A guest's key that is replaced is kept beside it.
/// Without a path it lives in memory.
/// </summary>
/// <param name="isSealed">
/// Lets only this user of this Windows read it. Not where the accounts lie in the same folder: players take that along to
/// another machine.
/// </param>
internal sealed class SessionFile(string? path, bool isSealed, Action<string> report)
{
    private const string Replaced = ".guest-", Damaged = ".damaged";

    /// <summary>Nothing could be read of it, nor of the copy.</summary>
    public bool WasDamaged { get; private set; }

    /// <summary>It was damaged or missing, and the copy has taken its place.</summary>
    public bool WasMended { get; private set; }

    public void ForgetDamage() => WasDamaged = WasMended = false;

    public Session? Read()
    {
        if (path is null)
            return null;

        var (session, copy) = (ReadFile(path), ReadFile(OwnFile.CopyOf(path)));
        if (session == copy)
            return session;

        WasMended |= session is null;
        session ??= copy!;
        try
        {
            WriteBoth(path, session);
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            report($"The sign-in has no second copy now: {disk.Message}");
        }

        return session;
    }

    /// <summary>The guests whose keys were replaced, the newest first.</summary>
    public IEnumerable<Session> ReadReplaced() => path is null ? []
        : new DirectoryInfo(Path.GetDirectoryName(path)!).GetFiles($"{Path.GetFileName(path)}{Replaced}*")
            .OrderByDescending(static file => file.LastWriteTimeUtc).Select(static file => file.FullName)
            .Where(static file => !file.EndsWith(Damaged, StringComparison.Ordinal)).Select(ReadFile).OfType<Session>();

    public void Write(Session session)
    {
        if (path is null)
            return;
        KeepGuestAside(path, unless: session.Account.Id);
        WriteBoth(path, session);
    }

    /// <param name="deletedAccount">The id of the account that the player has deleted. Any other guest's key is kept aside.</param>
    public void Delete(string deletedAccount)
    {
        if (path is null)
            return;
        KeepGuestAside(path, unless: deletedAccount);
        if (File.Exists(OwnFile.CopyOf(path)))
            File.Delete(OwnFile.CopyOf(path)); // first: it would bring the other back
        File.Delete(path);
    }

    private static string SumOf(string id, string? email, string refreshToken) =>
        Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes($"{id}\n{email}\n{refreshToken}")).AsSpan(0, 8));

    private Session? ReadFile(string file)
    {
        if (!File.Exists(file))
            return null;

        try
        {
            var content = File.ReadAllBytes(file);
            if (isSealed && OperatingSystem.IsWindows())
                content = ProtectedData.Unprotect(content, null, DataProtectionScope.CurrentUser);
            var kept = JsonSerializer.Deserialize<Kept>(content, ServiceJson.Options) ?? throw new JsonException();
            if (kept.Sum is not null && kept.Sum != SumOf(kept.Id, kept.Email, kept.RefreshToken))
                throw new JsonException("A character is wrong.");
            return new Session(new Account(kept.Id, kept.Email), kept.RefreshToken);
        }
        catch (Exception damage) when (damage is JsonException or CryptographicException or UnauthorizedAccessException)
        {
            WasDamaged |= file == path || file == OwnFile.CopyOf(path!);
            var aside = file + Damaged;
            File.Move(file, aside, overwrite: true);
            report($"The sign-in can't be read and was set aside as {aside}.");
            return null;
        }
    }

    private void WriteBoth(string file, Session session)
    {
        var (account, token) = (session.Account, session.RefreshToken);
        var kept = new Kept(account.Id, account.Email, token, SumOf(account.Id, account.Email, token));
        var content = JsonSerializer.SerializeToUtf8Bytes(kept, ServiceJson.Options);
        if (isSealed && OperatingSystem.IsWindows())
            content = ProtectedData.Protect(content, null, DataProtectionScope.CurrentUser);
        OwnFile.Write(file, content, isPrecious: true);
        OwnFile.Write(OwnFile.CopyOf(file), content);
    }

    private void KeepGuestAside(string file, string unless)
    {
        if (Read()?.Account is { IsGuest: true } guest && guest.Id != unless)
            File.Copy(file, $"{file}{Replaced}{Uri.EscapeDataString(guest.Id)}", overwrite: true);
    }

    private sealed record Kept(string Id, string? Email, string RefreshToken, string? Sum = null);
}
