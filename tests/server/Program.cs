using Nightlore.Server;
using Xunit.Runner.InProc.SystemConsole;

// A test starts this program again as a world server of its own, to kill it.
return args is ["world", .. var options] ? ServerCommand.Run(options) : await ConsoleRunner.Run(args);
