using System.Buffers;
using System.Buffers.Text;
using System.Collections.Concurrent;
using System.Globalization;
using System.Security.Cryptography;
using System.Text;

namespace Nightlore.Server;

/// <summary>
/// The world's secret key. Credentials, sessions and tokens are signed with it and checked by signing again, so none of them is stored:
/// the database alone lets nobody log in.
/// </summary>
public sealed class WorldKey
{
    private const string CodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";
    private static readonly SearchValues<char> lettersOfCodes = SearchValues.Create(CodeLetters + CodeLetters.ToLowerInvariant());

    private const int KeySize = 32;
    private const int NonceSize = 12;
    private const int TagSize = 16;
    private const int CallIdLength = 32;
    private const int CallTimeLength = 12;

    private const int MostPasses = 50_000;

    private readonly byte[] key;

    /// <summary>Valid passes. A game sends the same one with each request.</summary>
    private readonly ConcurrentDictionary<(string Purpose, string Pass), (string Uid, long Until, int Generation)> passes = [];

    private WorldKey(byte[] key) => this.key = key;

    /// <summary>Reads the key, or creates a file that only its owner can read.</summary>
    /// <exception cref="IOException">The key is incomplete.</exception>
    public static WorldKey Open(string path)
    {
        if (!File.Exists(path))
            PrivateFile.Write(path, RandomNumberGenerator.GetBytes(KeySize));
        return File.ReadAllBytes(path) is { Length: KeySize } key
            ? new(key)
            : throw new IOException($"{path} is damaged. Only a copy of it lets the players in again.");
    }

    public static bool IsWhole(string path) => new FileInfo(path).Length == KeySize;

    /// <summary>A random code that is easy to read out and type.</summary>
    public static string CreateCode(int length) => RandomNumberGenerator.GetString(CodeLetters, length);

    /// <summary>False for most words, because codes lack some letters.</summary>
    public static bool CanBeCode(string text) => !text.AsSpan().ContainsAnyExcept(lettersOfCodes);

    public string Sign(string purpose, string text) => Base64Url.EncodeToString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes($"{purpose}\n{text}")));

    public bool IsSigned(string purpose, string text, string? signature) =>
        signature is not null && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Sign(purpose, text)), Encoding.UTF8.GetBytes(signature));

    /// <summary>
    /// The name under which a call's answer is stored. It hides the call's id, but keeps the time at the beginning,
    /// so that new answers are close together in the file.
    /// </summary>
    public string NameCall(string id) => (id.Length == CallIdLength ? id[..CallTimeLength] : "") + Sign("call", id);

    /// <param name="until">In Unix seconds.</param>
    public string CreatePass(string purpose, string uid, long until, int generation)
    {
        var text = string.Create(CultureInfo.InvariantCulture, $"{uid}.{until}.{generation}");
        return $"{text}.{Sign(purpose, text)}";
    }

    /// <returns>The signed values, or null if the pass is invalid or has expired.</returns>
    public (string Uid, long Until, int Generation)? ReadPass(string purpose, string? pass, long now)
    {
        if (pass is null)
            return null;
        if (!passes.TryGetValue((purpose, pass), out var made))
        {
            if (pass.Split('.') is not [var uid, var until, var generation, var signature] || !IsSigned(purpose, $"{uid}.{until}.{generation}", signature))
                return null;
            if (passes.Count >= MostPasses)
                passes.Clear();
            passes[(purpose, pass)] = made = (uid, long.Parse(until, CultureInfo.InvariantCulture), int.Parse(generation, CultureInfo.InvariantCulture));
        }
        return now < made.Until ? made : null;
    }

    /// <summary>Encrypts answers that are stored for repeated calls, because they may contain credentials.</summary>
    public byte[] Encrypt(byte[] plain)
    {
        var encrypted = new byte[NonceSize + TagSize + plain.Length];
        RandomNumberGenerator.Fill(encrypted.AsSpan(0, NonceSize));
        using var cipher = new AesGcm(key, TagSize);
        cipher.Encrypt(encrypted.AsSpan(0, NonceSize), plain, encrypted.AsSpan(NonceSize + TagSize), encrypted.AsSpan(NonceSize, TagSize));
        return encrypted;
    }

    /// <summary>Whether it was encrypted with this key.</summary>
    public bool CanDecrypt(byte[] encrypted)
    {
        try
        {
            Decrypt(encrypted);
            return true;
        }
        catch (CryptographicException)
        {
            return false;
        }
    }

    public byte[] Decrypt(byte[] encrypted)
    {
        var plain = new byte[encrypted.Length - NonceSize - TagSize];
        using var cipher = new AesGcm(key, TagSize);
        cipher.Decrypt(encrypted.AsSpan(0, NonceSize), encrypted.AsSpan(NonceSize + TagSize), encrypted.AsSpan(NonceSize, TagSize), plain);
        return plain;
    }
}
