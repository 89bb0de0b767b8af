using Brindle.Battle;
using Duskmere;
using Xunit;

namespace Nightlore.Tests;

public sealed class TrainingQueueTests : IDisposable
{
    private readonly PlayerRig rig = new();
    private readonly TrainingService training;
    private readonly List<string> told = [];

    public TrainingQueueTests()
    {
        training = new(
            rig.Network.Factory, rig.Network.Network, rig.Network.Logger, rig.Network.Incidentals, rig.Player, rig.Profile, rig.Owned,
            rig.Inventory, rig.Network.Messenger, PlayerRig.Content, []);
        training.OnSyncData += _ => told.Add("confirmed");
        training.OnResponseSuccess += () => told.Add("done");
        training.OnError += x => told.Add($"failed {x}");
        rig.World.Calls.Clear();
    }

    public void Dispose() => rig.Dispose();

    [Fact]
    public void Steps_leave_one_by_one_and_each_is_final_before_the_next()
    {
        var answers = Answers();
        Spend(10);
        Spend(20);
        rig.Network.Run(0.1);
        Assert.Single(rig.World.Calls);
        answers.Dequeue().SetResult(new ImproveResponse { Incidentals = Gold(90) });
        rig.Network.Until(() => answers.Count == 1);
        Spend(5);
        Assert.Equal(65, GoldShown);
        answers.Dequeue().SetResult(new ImproveResponse { Incidentals = Gold(70) });
        rig.Network.Until(() => answers.Count == 1);
        answers.Dequeue().SetResult(new ImproveResponse { Incidentals = Gold(65) });
        rig.Network.Until(() => told.Contains("done"));

        Assert.Equal(["confirmed", "confirmed", "confirmed", "done"], told);
        Assert.Equal((65, 65), (GoldShown, rig.Player.Currencies["Gold"]));
        Assert.Equal(3, CallIds().Distinct().Count());
    }

    [Theory]
    [InlineData("refused")]
    [InlineData("unclear")]
    [InlineData("lost for good")]
    public void A_failed_step_takes_back_the_later_ones_and_an_unclear_one_asks_how_things_are(string end)
    {
        var answers = Answers();
        Spend(10);
        Spend(20);
        Spend(30);
        rig.Network.Until(() => answers.Count == 1);
        answers.Dequeue().SetResult(new ImproveResponse { Incidentals = Gold(90) });
        rig.Network.Until(() => answers.Count == 1);
        rig.World.On<SyncRequest>(_ => end == "lost for good" ? new SyncResponse { UnhandeledError = "gone" } : new SyncResponse { Incidentals = Gold(70) });
        answers.Dequeue()
            .SetResult(end == "refused" ? new ImproveResponse { ExpectedErrorKey = "NotEnoughCurrency" } : new ImproveResponse { UnhandeledError = "broken" });
        rig.Network.Until(() => told.Exists(static x => x.StartsWith("failed", StringComparison.Ordinal))
            && (end == "lost for good" ? rig.World.Requests.Count(static x => x == "SyncRequest") == 7 : told.Contains("done")));

        Assert.Equal(end == "refused" ? 90 : end == "unclear" ? 70 : 90, GoldShown);
        Assert.Equal(2, rig.World.Requests.Count(static x => x == nameof(ImproveCharacterRequest)));
        Assert.Equal(end == "refused" ? "failed " : "failed broken", told[1]);
        Assert.Equal(end == "unclear", rig.World.Requests.Contains(nameof(CollectionItemsRequest)));
        // The step may have finished a task.
        Assert.Equal(end == "unclear", rig.World.Requests.Contains(nameof(MissionsRequest)));
        Assert.Empty(rig.Inventory.Transactions);
    }

    [Fact]
    public void An_answer_that_can_not_be_read_is_asked_for_again_as_the_same_call()
    {
        var tries = 0;
        rig.World.OnCall(nameof(ImproveCharacterRequest), x => Task.FromResult(new WebAnswer(
            x.Url, 200, ++tries < 3
                ? TextCompression.CompressText("null")
                : CommonUtils.SerializeBinary(new ImproveResponse { Incidentals = Gold(90) }), null)));
        Spend(10);
        rig.Network.Until(() => told.Contains("done"));

        Assert.Equal(["confirmed", "done"], told);
        Assert.Equal(3, tries);
        Assert.Single(CallIds().Distinct());
        Assert.Equal(90, GoldShown);
    }

    [Fact]
    public void The_trained_character_is_remembered_as_it_was()
    {
        rig.Give(new MonsterInstance { ModelType = "CharWesAcademy", Xp = 100 }, new MonsterInstance { ModelType = "CharMinAcademy" });
        var wes = Details("CharWesAcademy");
        training.SetCharacterForTraining(wes);
        training.SetCharacterForTraining(wes.DeepClone());
        Assert.Same(wes, training.TrainingMi);
        Assert.Null(training.PreviousMi);

        var better = wes.DeepClone();
        better.Instance.Xp = 200;
        training.SetCharacterForTraining(better);
        Assert.Equal((100, 100), (training.PreviousMi!.Instance.Xp, training.BaseTrainingMi!.Instance.Xp));
        training.SetCharacterForTraining(Details("CharMinAcademy"));
        Assert.Equal((200, "CharMinAcademy"), (training.PreviousMi!.Instance.Xp, training.BaseTrainingMi!.ModelType));
        training.SetCharacterForTraining(null);
        Assert.Null(training.BaseTrainingMi);
        training.UpdateBaseTraining();
        Assert.Equal(200, training.BaseTrainingMi!.Instance.Xp);
    }

    private long GoldShown => rig.Inventory.GetAmount("Currencies", "Gold");

    private static Incidentals Gold(long amount) => new() { Currency = new() { Currencies = new() { ["Gold"] = amount } } };

    private MonsterInstanceDetails Details(string name) => new(30, rig.Player.MonsterData[name].DeepClone(), PlayerRig.Content);

    private IEnumerable<string> CallIds() =>
        rig.World.Calls.Where(static x => x.Url.EndsWith(nameof(ImproveCharacterRequest), StringComparison.Ordinal))
            .Select(static x => x.Headers![CallHeader.Name]);

    private Queue<TaskCompletionSource<GameResponse>> Answers()
    {
        var open = new Queue<TaskCompletionSource<GameResponse>>();
        rig.World.OnAsync<ImproveCharacterRequest>(_ =>
        {
            open.Enqueue(new());
            return open.Last().Task;
        });
        return open;
    }

    private void Spend(long gold)
    {
        var transaction = rig.Inventory.BeginTransaction("level up");
        Assert.True(transaction.Consume("Currencies", "Gold", gold));
        training.AddRequest<ImproveCharacterRequest, ImproveResponse>(new() { Character = "CharWesAcademy", XpToSpend = gold }, transaction);
    }
}
