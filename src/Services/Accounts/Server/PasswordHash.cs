/*
 * Makes and checks password hashes with PBKDF2 over SHA-512. Make writes rounds, salt and hash
 * into one string, parted by colons, which Base64 never contains; Fits splits it again and hashes
 * the given password the same way.
 */
using System.Security.Cryptography;

namespace Velmoor.Services.Accounts.Server;

/// <summary>Passwords are kept salted and hashed so slowly that a stolen file is of little use.</summary>
public static class PasswordHash
{
    public const int SlowRounds = 210_000;

    private const int SaltBytes = 16, HashBytes = 32;

    public static string Make(string password, int rounds)
    {
        var salt = RandomNumberGenerator.GetBytes(SaltBytes);
        return $"{rounds}:{Convert.ToBase64String(salt)}:{Convert.ToBase64String(Hash(password, salt, rounds))}";
    }

    public static bool Fits(string password, string kept)
    {
        var parts = kept.Split(':');
        // The rounds come from the kept string, so hashes made with another count still fit.
        var hash = Hash(password, Convert.FromBase64String(parts[1]), int.Parse(parts[0]));
        return CryptographicOperations.FixedTimeEquals(hash, Convert.FromBase64String(parts[2]));
    }

    private static byte[] Hash(string password, byte[] salt, int rounds) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, rounds, HashAlgorithmName.SHA512, HashBytes);
}
