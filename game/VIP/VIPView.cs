using Brindle;
using Nightlore.Engine;

namespace Nightlore;

/// <summary>Shows the player's loyalty level, its bonuses and its deals.</summary>
/// <remarks>User object: the level whose deals are shown first; by default the player's own.</remarks>
public sealed class VIPView : UICanvasComponentView<VIPViewModel>
{
    public override ViewTransitionType TransitionType => ViewTransitionType.Fade;

    protected override void OnViewInitialize(object?[]? userObjects) => ViewModel.Initialize(userObjects?.FirstOrDefault() switch
    {
        int level => level,
        long level => level,
        string text when long.TryParse(text, out var level) => level,
        _ => -1,
    });

    protected override Task OnFetchViewDataAsync() => ViewModel.FetchAsync();
}

/// <summary>The experience that a deal adds.</summary>
public sealed class VIPDealsWithEXP
{
    [Authored] public string pkgName = "";
    [Authored] public int expPercent;
}

/// <summary>A row of bonuses. Every other row is a little lighter.</summary>
public sealed class VIPPerksElement : ListElementT<VIPPerksData>
{
    [Authored] private Icon? m_Icon;

    /// <summary>The icons in the order of the rows.</summary>
    [Authored] private List<string> m_Icons = [];

    public override void OnUpdated()
    {
        base.OnUpdated();
        if (GetComponent<Graphic>() is { } ground)
            ground.Color = ground.Color with { A = Index % 2 };
        if (m_Icon is not null && m_Icons.ElementAtOrDefault(Index) is { } icon)
            m_Icon.IconName = icon;
    }
}

[DefaultListElement(typeof(VIPPerksElement))]
public sealed class VIPPerksContentProvider : ListModelContentProvider<VIPPerksData>;
