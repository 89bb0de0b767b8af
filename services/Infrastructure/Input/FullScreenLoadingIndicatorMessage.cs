namespace Nightlore;

/// <summary>Shows or hides one of the two signs that something goes on: a slow network, or a wait that a feature asked for.</summary>
public sealed class FullScreenLoadingIndicatorMessage
{
    public bool Show { get; set; }
    public bool Network { get; set; }
    public bool IAP { get; set; }
}
