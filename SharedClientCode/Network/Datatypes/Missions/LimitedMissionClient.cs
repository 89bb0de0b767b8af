/*
 * Defines one mission of a limited page: a task, the count to reach and the reward for it.
 */
namespace Duskmere;

public sealed class LimitedMissionClient
{
    public string Name { get; set; } = null!;
    public string Description { get; set; } = null!;
    /// <summary>
    /// Progress is kept by page and task, so two missions of a page with the same task share a
    /// count.
    /// </summary>
    public LimitedMissionTask Task { get; set; }
    public int Goal { get; set; }
    public string Reward { get; set; } = null!;
    public string Family { get; set; } = null!;
    public string? Popup { get; set; }

    /// <summary>Above 0: the reward is featured on the page.</summary>
    public int FeaturedArrange { get; set; }
}
