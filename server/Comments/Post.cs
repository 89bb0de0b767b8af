using System.Globalization;
using System.Security.Cryptography;
using Duskmere;

namespace Nightlore.Server;

/// <summary>A comment on a story, or a reply to one. The author's name is looked up for each answer, since names can change.</summary>
public sealed class Post
{
    private const string All = "posts";

    public string Uid { get; set; } = "";
    public string Text { get; set; } = "";
    public long Utx { get; set; }
    public bool Edited { get; set; }
    public int UpVotes { get; set; }
    public int DownVotes { get; set; }

    /// <summary>Key of the thread: a story's comments, or a comment's replies.</summary>
    public string Thread { get; set; } = "";

    /// <summary>Key of a story's thread in one language.</summary>
    public static string ThreadOf(string story, string language) => $"Comments {language} {story}";

    public static string RepliesTo(ulong comment) => $"Replies {comment}";

    public static Post? Find(ulong id, World world) => world.Find<Post>(All, Key(id));

    public static ulong Write(string uid, string text, string thread, World world, long now)
    {
        var id = FreshId();
        while (Find(id, world) is not null)
            id = FreshId();
        world.Store(All, new Post { Uid = uid, Text = text, Utx = now, Thread = thread }, Key(id));
        world.EnterNew(ByAge(thread), Key(id), now);
        world.EnterNew(ByVotes(thread), Key(id), 0);
        return id;
    }

    public void Save(ulong id, World world)
    {
        world.Store(All, this, Key(id));
        world.Enter(ByAge(Thread), Key(id), Utx);
        world.Enter(ByVotes(Thread), Key(id), UpVotes - DownVotes);
    }

    public void Delete(ulong id, World world)
    {
        world.Delete<Post>(All, Key(id));
        world.Leave(ByAge(Thread), Key(id));
        world.Leave(ByVotes(Thread), Key(id));
        foreach (var reply in world.Top(ByAge(RepliesTo(id)), int.MaxValue))
            Find(Number(reply.Member), world)?.Delete(Number(reply.Member), world);
    }

    /// <summary>Deletes all that these authors have written, with the replies to it.</summary>
    public static void DeleteBy(IReadOnlySet<string> authors, World world)
    {
        foreach (var key in world.SeeAll<Post>(All).Where(x => authors.Contains(x.Value.Uid)).Select(static x => x.Key).ToArray())
            // Another one may have taken it along.
            Find(Number(key), world)?.Delete(Number(key), world);
    }

    /// <summary>The newest or the most liked first.</summary>
    public static IEnumerable<ulong> In(string thread, bool byAge, World world) =>
        world.Top(byAge ? ByAge(thread) : ByVotes(thread), int.MaxValue).Select(x => Number(x.Member));

    public static int Count(string thread, World world) => world.CountIn(ByAge(thread));

    /// <returns>Null when the author's account was erased.</returns>
    public T? Describe<T>(ulong id, World world)
        where T : StoryReply, new() =>
        world.Find<UserDataIncidental>(Uid) is not { } author ? null : new()
        {
            ID = id,
            Text = Text,
            Uid = Uid,
            Username = author.CustomName,
            Favorite = author.Icon,
            Utx = Utx,
            UpVotes = UpVotes,
            DownVotes = DownVotes,
            Edited = Edited,
        };

    /// <summary>A random id below 2^53, which every JSON reader keeps exactly.</summary>
    private static ulong FreshId() => (ulong)RandomNumberGenerator.GetInt32(1, 1 << 21) << 32 | (uint)RandomNumberGenerator.GetInt32(int.MaxValue);

    private static string ByAge(string thread) => thread + " by age";

    private static string ByVotes(string thread) => thread + " by votes";

    private static string Key(ulong id) => id.ToString(CultureInfo.InvariantCulture);

    private static ulong Number(string key) => ulong.Parse(key, CultureInfo.InvariantCulture);
}

/// <summary>A player's likes and dislikes, by post.</summary>
public sealed class Votes
{
    public Dictionary<ulong, int> Comments { get; set; } = [];
    public Dictionary<ulong, int> Replies { get; set; } = [];
}
