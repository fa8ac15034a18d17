using System.Security.Cryptography;
using System.Text;

namespace Velmoor.Services;

/// <summary>
/// A text in the player's data folder that a kill in the middle of writing leaves whole, and that survives the damage of a file:
/// it has a sum, and a second copy in another folder. Without a path nothing is kept.
/// </summary>
public sealed class SafeText(string? path, Action<string> report)
{
    private const int SumLength = 64;

    public bool Exists => path is not null && (File.Exists(path) || File.Exists(OwnFile.CopyOf(path)));

    /// <returns>Null when there is none, or none that is whole. What is damaged goes.</returns>
    public string? Read() => path is null ? null : Read(path) ?? Read(OwnFile.CopyOf(path));

    /// <returns>False on a full disk or in a folder that is closed to the game. Then the text before may still be there.</returns>
    public bool TryWrite(string text)
    {
        if (path is null)
            return false;

        try
        {
            var content = Encoding.UTF8.GetBytes(SumOf(text) + text);
            OwnFile.Write(path, content); // a busy disk would take a second for what must outlive a power cut, and more is lost to kills
            OwnFile.Write(OwnFile.CopyOf(path), content);
            return true;
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            report($"{path} can't be written: {disk.Message}");
            return false;
        }
    }

    /// <returns>Whether nothing is left.</returns>
    public bool TryDelete()
    {
        if (path is null)
            return true;

        try
        {
            var copy = OwnFile.CopyOf(path); // goes first: it would bring the other back
            foreach (var file in (string[])[copy, path, copy + OwnFile.Unfinished, path + OwnFile.Unfinished])
            {
                if (File.Exists(file))
                    File.Delete(file);
            }

            return true;
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            report($"{path} can't be deleted: {disk.Message}");
            return false;
        }
    }

    private static string SumOf(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));

    private string? Read(string file)
    {
        if (!File.Exists(file))
            return null;

        try
        {
            var content = File.ReadAllText(file);
            if (content.Length > SumLength && SumOf(content[SumLength..]) == content[..SumLength])
                return content[SumLength..];
            report($"{file} is damaged.");
            File.Delete(file); // or it would be found again at each start
        }
        catch (Exception disk) when (disk is IOException or UnauthorizedAccessException)
        {
            report($"{file} can't be read: {disk.Message}");
        }

        return null;
    }
}
