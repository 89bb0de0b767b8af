using Duskmere;

namespace Nightlore.Server;

/// <summary>What a neighbour is about to say, or to do with what somebody has said. Each waits under an id of its own.</summary>
internal sealed class Remark
{
    public const string List = "remarks";
    private const int SecondsOfTyping = 4;
    private const int SecondsOfPatience = 180;

    public string By { get; set; } = null!;
    public ChatRoomType Room { get; set; }

    /// <summary>The player who is talked to alone, the group, the house or the cluster; nothing in the school's room.</summary>
    public string? With { get; set; }
    public string? Text { get; set; }

    /// <summary>The castle of which the text speaks, as "Table/Entry". The line leads to it.</summary>
    public string? Castle { get; set; }

    /// <summary>The message that is liked.</summary>
    public string? Likes { get; set; }

    /// <summary>The message whose stones are taken.</summary>
    public string? Takes { get; set; }

    /// <summary>The shard whose talk it belongs to, and which one. It isn't said once that has stopped.</summary>
    public string? Talk { get; set; }

    /// <summary>The player who is spoken to.</summary>
    public string? To { get; set; }

    /// <summary>When that player was asked something. What is said if no answer comes is chosen only then.</summary>
    public long Asked { get; set; }

    public void Plan(long at, Call call)
    {
        var id = Player.CreateId();
        call.World.Store(List, this, id);
        if (Text is not null && at - SecondsOfTyping > call.Now)
            call.World.Plan<Types>(id, at - SecondsOfTyping);
        else
            call.World.Plan<Says>(id, at);
    }

    /// <exception cref="Refusal">Nobody listens there any more, or only somebody who has blocked the neighbour.</exception>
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
        if (call.World.Find<Remark>(List, id) is not { } remark || call.FindPlayer(remark.By) is null)
            return;
        try
        {
            work(remark, remark.RoomFor(call));
        }
        catch (Refusal)
        {
            // The moment has passed: the room is closed, the gift is gone, or somebody else was faster.
            call.World.Delete<Remark>(List, id);
        }
    }

    internal sealed class Types : Job
    {
        public override void Run(Call call, string subject, long due) => Carry(subject, call, (remark, room) =>
        {
            if (remark.IsStale(call))
            {
                call.World.Delete<Remark>(List, subject);
                return;
            }
            Neighbours.BeSeen(call.PlayerOf(remark.By), call);
            ChatHandler.TellTyping(room, remark.By, call);
            call.World.Plan<Says>(subject, call.Now + SecondsOfTyping);
        });
    }

    internal sealed class Says : Job
    {
        public override void Run(Call call, string subject, long due) => Carry(subject, call, (remark, room) =>
        {
            call.World.Delete<Remark>(List, subject);
            if (remark.Likes is { } liked)
                Messages.Like(liked, room, remark.By, call);
            else if (remark.Takes is { } gift)
                Messages.ClaimGift(gift, room, call.PlayerOf(remark.By), call);
            else if (!remark.IsStale(call) && (remark.Text ?? Ears.BreakSilence(remark, call)) is { } text)
                remark.Say(text, room, call);
        });
    }

    private void Say(string text, ChatRoom room, Call call)
    {
        Neighbours.BeSeen(call.PlayerOf(By), call);
        Messages.Say(Messages.Write(text, Castle), room, call.PlayerOf(By), call);
        if (To is not null && Asked == 0 && (text.EndsWith('?') || text.EndsWith('？')))
            new Remark { By = By, Room = Room, With = With, To = To, Asked = call.Now }.Plan(call.Now + SecondsOfPatience, call);
    }

    private bool IsStale(Call call) => Talk?.Split(' ', 2) is [var shard, var talk] && call.World.Get<Chatter>(shard).Talk != talk;
}
