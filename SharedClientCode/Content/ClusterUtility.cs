namespace Duskmere;

public static class ClusterUtility
{
    /// <summary>Shards are numbers; whatever has another character is a cluster or one of its wars.</summary>
    public static bool IsCluster(string instance) => !instance.All(char.IsDigit);
}
