using Duskmere;

namespace Nightlore.Server;

/// <summary>A message that a neighbour is going to write, like or take stones from.</summary>
internal sealed class Remark
{
    public const string List = "remarks";
    private const int SecondsOfTyping = 4;
    private const int SecondsOfPatience = 180;

    /// <summary>A line that is later than this, because no server ran, stands at its own time.</summary>
    private const int SecondsLate = 60;

    public string By { get; set; } = null!;
    public ChatRoomType Room { get; set; }

    /// <summary>The id of the player, group, house or cluster; null in the shard's own room.</summary>
    public string? With { get; set; }
    public Saying? Saying { get; set; }

    /// <summary>The words alone, as older versions stored them.</summary>
    public string? Text { get; set; }

    /// <summary>The id of the message to like.</summary>
    public string? Likes { get; set; }

    /// <summary>The id of the message whose stones are taken.</summary>
    public string? Takes { get; set; }

    /// <summary>The shard and its conversation that the line belongs to. It isn't said if that has ended.</summary>
    public string? Talk { get; set; }

    /// <summary>The player whom the line is addressed to.</summary>
    public string? To { get; set; }

    /// <summary>When the player was asked a question, if this is the reaction to a missing answer. Its text is chosen later.</summary>
    public long Asked { get; set; }

    public void Plan(long at, Call call)
    {
        var id = Player.CreateId();
        call.World.Store(List, this, id);
        if (Line is not null && at - SecondsOfTyping >= call.Now)
            call.World.Plan<Types>(id, at - SecondsOfTyping);
        else
            call.World.Plan<Says>(id, at);
    }

    /// <exception cref="Refusal">The room no longer exists, or its player has blocked the neighbour.</exception>
    private ChatRoom RoomFor(Call call) => Room switch
    {
        ChatRoomType.DirectChat => ChatRoom.Direct(By, With, call),
        ChatRoomType.GroupChat => ChatRoom.Group(With, By, call),
        ChatRoomType.Cluster => ChatRoom.Public(ChatConstants.ClusterRoomKey(With!)),
        ChatRoomType.Guild => ChatRoom.Public(ChatConstants.GuildRoomKey(With!)),
        _ => ChatRoom.Public(ChatConstants.ShardRoomKey(call.PlayerOf(By).Profile.Shard)),
    };

    private static void Carry(string id, Call call, Action<Remark, ChatRoom> work)
    {
        if (call.World.Find<Remark>(List, id) is not { } remark)
            return;
        try
        {
            if (call.FindPlayer(remark.By) is not null)
                work(remark, remark.RoomFor(call));
            else
                call.World.Delete<Remark>(List, id);
        }
        catch (Refusal)
        {
            // Too late: the room is closed, the gift is gone, or another player was faster.
            call.World.Delete<Remark>(List, id);
        }
    }

    internal sealed class Types : Job
    {
        public override void Run(Call call, string subject, long due) => Carry(subject, call, (remark, room) =>
        {
            if (remark.IsStale(call))
            {
                call.World.Delete<Remark>(Remark.List, subject);
                return;
            }
            if (!IsLate(due, call))
            {
                Neighbours.BeSeen(call.PlayerOf(remark.By), call);
                ChatHandler.TellTyping(room, remark.By, call);
            }
            // Not counted from now: a busy server would mix up the lines of a conversation.
            call.World.Plan<Says>(subject, due + SecondsOfTyping);
        });
    }

    internal sealed class Says : Job
    {
        public override void Run(Call call, string subject, long due) => Carry(subject, call, (remark, room) =>
        {
            call.World.Delete<Remark>(Remark.List, subject);
            if (remark.Likes is { } liked)
                Messages.Like(liked, room, remark.By, call);
            else if (remark.Takes is { } gift)
                Messages.ClaimGift(gift, room, call.PlayerOf(remark.By), call);
            else if (!remark.IsStale(call) && IsLate(due, call))
                remark.SayLate(room, due, call);
            else if (!remark.IsStale(call) && (remark.Line ?? Ears.BreakSilence(remark, call)) is { } text)
                remark.Say(text, room, call);
        });
    }

    internal static bool IsLate(long due, Call call) => due < call.Now - SecondsLate;

    /// <summary>Adds the line as if it had been said in time. Nobody complains about a silence that has long passed.</summary>
    private void SayLate(ChatRoom room, long at, Call call)
    {
        if (Line is { } line)
            Messages.Say(line.Write(at), room, call.PlayerOf(By), call);
    }

    private void Say(Saying line, ChatRoom room, Call call)
    {
        Neighbours.BeSeen(call.PlayerOf(By), call);
        Messages.Say(line.Write(), room, call.PlayerOf(By), call);
        // Who only wonders, with a mere question mark, expects no answer.
        if (To is not null && Asked == 0 && line.Text is [_, .., '?' or '？'])
            new Remark { By = By, Room = Room, With = With, To = To, Asked = call.Now }.Plan(call.Now + SecondsOfPatience, call);
    }

    private Saying? Line => Saying ?? (Text is null ? null : new() { Text = Text });

    private bool IsStale(Call call) => Talk?.Split(' ', 2) is [var shard, var talk] && call.World.Get<Chatter>(shard).Talk != talk;
}
