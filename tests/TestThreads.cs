using System.Runtime.CompilerServices;

namespace Nightlore.Tests;

/// <summary>
/// Tests step their frames on the threads that files, connections and the world server need, too. With one thread per core, all would wait for each other.
/// </summary>
internal static class TestThreads
{
    [ModuleInitializer]
    internal static void Provide() => ThreadPool.SetMinThreads(64, 64);
}
