using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;

namespace Velmoor.Services.Accounts.Server;

/// <summary>Makes tokens that nobody without the store's secret can make or change.</summary>
internal sealed class TokenSigner(byte[] secret)
{
    /// <param name="kind">What the token is for: one kind never passes for another.</param>
    /// <param name="number">Until when it counts, or for which password.</param>
    public string Sign(string kind, string uid, long number)
    {
        var text = Encoding.UTF8.GetBytes($"{kind} {uid} {number}");
        return $"{Base64Url.EncodeToString(text)}.{Base64Url.EncodeToString(HMACSHA256.HashData(secret, text))}";
    }

    public (string Uid, long Number)? Read(string kind, string token)
    {
        var halves = token.Split('.');
        if (halves.Length != 2 || !Base64Url.IsValid(halves[0]) || !Base64Url.IsValid(halves[1]))
            return null;

        var text = Base64Url.DecodeFromChars(halves[0]);
        if (!CryptographicOperations.FixedTimeEquals(HMACSHA256.HashData(secret, text), Base64Url.DecodeFromChars(halves[1])))
            return null;

        var parts = Encoding.UTF8.GetString(text).Split(' ');
        return parts[0] == kind ? (parts[1], long.Parse(parts[2])) : null;
    }
}
