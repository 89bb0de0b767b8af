using System.Collections;
using Brindle;

namespace Nightlore;

/// <summary>How a text box comes or goes.</summary>
public sealed class SubLineContextBase
{
    /// <summary>Multiplies all times; 0 is at once.</summary>
    public float DurationScale { get; set; } = 1;

    /// <summary>Also when it is there already, or gone.</summary>
    public bool Forced { get; set; }

    /// <summary>Makes it as new once it is gone.</summary>
    public bool Reset { get; set; }

    public static float GetSpeedOrDefault(SubLineContextBase? context) => context?.DurationScale ?? 1;
}

/// <summary>Brings a title card in, in place of the card's own way.</summary>
public interface ISubLineBeginViewReciever
{
    IEnumerator OnBeginView(RoutineCancellationToken token);
}

/// <summary>Presents a title card's text, in place of the card's own way.</summary>
public interface ISubLinePresenterReceiver
{
    IEnumerator OnPresentLine(RoutineCancellationToken token);
}

/// <summary>Takes a title card away, in place of the card's own way.</summary>
public interface ISubLineEndViewReciever
{
    IEnumerator OnEndView(RoutineCancellationToken token);
}
