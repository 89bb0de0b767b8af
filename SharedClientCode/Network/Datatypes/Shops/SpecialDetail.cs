namespace Duskmere;

/// <summary>One entry in the list of limited offers.</summary>
public sealed class SpecialDetail
{
    public string Name { get; set; } = null!;
    public string LocalizeNameKey { get; set; } = null!;
    public SpecialType Type { get; set; }
    public int Arrange { get; set; }
    public string Template { get; set; } = null!;
    public string? ButtonSprite { get; set; }

    /// <summary>What the kind of offer needs to know besides.</summary>
    public string? Extra { get; set; }

    public long Stop { get; set; }
    public bool HasNotification { get; set; }
    public string? HomeShortcutSprite { get; set; }
}
