using Brindle;
using Duskmere;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>A player for the gallery.</summary>
public sealed class ShellPagePlayer : IShellPlayer
{
    public int Rank { get; set; } = 27;
    public float ExpFill { get; set; } = 0.71f;
    public string CustomName { get; set; } = "Rowan Ashby";
    public string Icon { get; set; } = "CharWesAcademy";
    public long TotalPower { get; set; } = 58_210;
    public string? RCode { get; set; } = "LAMP12MOON34";
    public bool IsInitialTutorialDone { get; set; } = true;
    public GameReviewPromptStatus? GameReviewPromptStatus { get; set; }
}

public sealed class ShellPagePurse : IInventoryProvider
{
    public long GetAmount(string category, string key) => 3420;

    public long GetAmount(IInventoryKey key) => 3420;

    public bool CanConsume(string category, string key, long amount) => amount <= 3420;

    public bool CanConsume(IInventoryKey key, long amount) => amount <= 3420;

    public bool CanConsume(string category, IReadOnlyDictionary<string, int>? costs) => true;

    public bool CanConsume(string category, IReadOnlyDictionary<string, long>? costs) => true;

    public List<IInventoryKey> GetKeys(string category) => [];

    public void ReturnAmount(string category, string key, long amount) { }
}

public sealed class ShellPageDevice : IScreenConfig
{
    public Rect SafeArea => new(0, 0, Host.Current.Part<GameScreen>().Size.X, Host.Current.Part<GameScreen>().Size.Y);
}
