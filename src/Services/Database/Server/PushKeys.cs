using System.Security.Cryptography;

namespace Velmoor.Services.Database.Server;

/// <summary>Makes the keys of new children: 20 letters that sort by time.</summary>
internal static class PushKeys
{
    private const string Letters = "-0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ_abcdefghijklmnopqrstuvwxyz"; // in their own order

    public static string Next(long now) => string.Create(20, now, static (key, moment) =>
    {
        for (var i = 7; i >= 0; i--, moment /= Letters.Length)
            key[i] = Letters[(int)(moment % Letters.Length)];
        for (var i = 8; i < key.Length; i++)
            key[i] = Letters[RandomNumberGenerator.GetInt32(Letters.Length)];
    });
}
