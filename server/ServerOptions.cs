using Microsoft.AspNetCore.Http;

namespace Nightlore.Server;

public sealed record ServerOptions
{
    /// <summary>0 takes any that is free.</summary>
    public int Port { get; init; }

    /// <summary>Where the world is kept: its file and its key.</summary>
    public required string Data { get; init; }

    /// <summary>So many may be made at once, a whole school; later ones come slowly.</summary>
    public int NewAccounts { get; init; } = 1000;

    /// <summary>New accounts are made only for games that bring it. Without it, for everybody.</summary>
    public string? Invitation { get; init; }

    /// <summary>Goes on with the copy of the last day if the world is damaged.</summary>
    public bool Repairs { get; init; }

    /// <summary>The sample world's data, "content/data".</summary>
    public string Content { get; init; } = WorldContent.FindFolder();

    /// <summary>The file that tells what new players find: "SamplePlayer" has been here for a while.</summary>
    public string PlayerStart { get; init; } = "PlayerStart";

    /// <summary>Every request, and what else goes on.</summary>
    public Action<string> Log { get; init; } = Nobody;

    /// <summary>Where nobody reads the log, what would stand in it isn't put together.</summary>
    public static Action<string> Nobody { get; } = static _ => { };

    /// <summary>What went wrong, if not with all the rest.</summary>
    public Action<string>? LogFault { get; init; }

    public TimeProvider Time { get; init; } = TimeProvider.System;
    public Chance Chance { get; init; } = Chance.Secure;

    /// <summary>So many seconds a job may be late before requests wait for it. With 0, whatever is due has happened before anybody looks.</summary>
    public int JobPatience { get; init; } = 60;

    /// <summary>Makes the first answers as fast as later ones, with half a second of work beside the start.</summary>
    public bool Rehearses { get; init; }

    /// <summary>Stands around every exchange: a test makes its trouble here.</summary>
    public Func<HttpContext, Func<Task>, Task> Around { get; init; } = (_, next) => next();

    /// <summary>A disk that is full sooner, for tests.</summary>
    public long MaxBytes { get; init; }
}
