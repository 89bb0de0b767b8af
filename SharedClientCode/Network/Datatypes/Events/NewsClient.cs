/*
 * Carries one news entry as plain data, with no logic of its own. Texts, banner, event and reward
 * details marked nullable may be missing, so a reader has to check them before use.
 */
namespace Duskmere;

public sealed class NewsClient
{
    /// <summary>
    /// The null! here and on Title only quiets the compiler: whoever creates an entry has to set
    /// both.
    /// </summary>
    public string Template { get; set; } = null!;
    public string Title { get; set; } = null!;
    public long Start { get; set; }
    public string? Textshort { get; set; }
    public string? Textlong { get; set; }
    public string? FeaturedSSR { get; set; }
    public bool IsNewSSR { get; set; }
    public string? BannerImage { get; set; }
    public string? EventName { get; set; }
    public string? EventCode { get; set; }
    public string? EventType { get; set; }
    public string? RewardRarity { get; set; }
    public string? RewardName { get; set; }

    /// <summary>The highest comes first.</summary>
    public int Arrange { get; set; }

    public bool OnBasePoolSSR { get; set; }
    public string? EventTicketName { get; set; }
}
