using Microsoft.AspNetCore.Http;
using Microsoft.Win32.SafeHandles;

namespace Nightlore.Server;

public sealed record ServerOptions
{
    /// <summary>0 takes any free port.</summary>
    public int Port { get; init; }

    /// <summary>The folder of the world's files.</summary>
    public required string Data { get; init; }

    /// <summary>The number of accounts that can be created at once. Later ones come slowly.</summary>
    public int NewAccounts { get; init; } = 1000;

    /// <summary>Only games that send this text may create accounts. If it is null, all may.</summary>
    public string? Invitation { get; init; }

    /// <summary>Replaces damaged files with their copies.</summary>
    public bool Repairs { get; init; }

    /// <summary>The sample world's data, "content/data".</summary>
    public string Content { get; init; } = WorldContent.FindFolder();

    /// <summary>The file in content/data/Server with what new players get. "SamplePlayer" starts far advanced.</summary>
    public string PlayerStart { get; init; } = "PlayerStart";

    /// <summary>Takes a line for each request and each job.</summary>
    public Action<string> Log { get; init; } = Nobody;

    /// <summary>Switches the log off. Its lines are then not even formatted.</summary>
    public static Action<string> Nobody { get; } = static _ => { };

    /// <summary>
    /// Takes the server's own errors, if they shouldn't go to <see cref="Log"/>. What is wrong with a request isn't one: anybody could fill the disk with it.
    /// </summary>
    public Action<string>? LogFault { get; init; }

    public TimeProvider Time { get; init; } = TimeProvider.System;
    public Chance Chance { get; init; } = Chance.Secure;

    /// <summary>Seconds that a job may be late before requests wait for it. With 0, all jobs that are due run before each request.</summary>
    public int JobPatience { get; init; } = 60;

    /// <summary>Answers some requests to itself at the start, so that the first real ones are as fast as later ones. It takes half a second.</summary>
    public bool WarmsUp { get; init; }

    /// <summary>Called around each request, for tests of a bad connection.</summary>
    public Func<HttpContext, Func<Task>, Task> Around { get; init; } = (_, next) => next();

    /// <summary>The greatest size of the world's file, for tests of a full disk. 0 sets no limit.</summary>
    public long MaxBytes { get; init; }

    /// <summary>Brings changes to the disk, or fails in tests of a disk that refuses them.</summary>
    internal Action<SafeFileHandle> Flush { get; init; } = Disk.Flush;
}
