using System.Globalization;
using Nightlore.Server;
using Nightlore.Tests;
using Xunit.Runner.InProc.SystemConsole;

// A test starts this program again as a world server of its own, to kill it.
return args switch
{
    ["world", .. var options] => ServerCommand.Run(options),
    ["world at", var seconds, var data, .. var more] =>
        await TimedServer.RunAsync(long.Parse(seconds, CultureInfo.InvariantCulture), data, copies: more is ["copying"]),
    _ => await ConsoleRunner.Run(args),
};
