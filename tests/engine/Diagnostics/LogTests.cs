/*
 * Checks that printable text keeps newlines and tabs, drops carriage returns and replaces escape
 * characters.
 */
using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class LogTests
{
    [Fact]
    public void A_servers_text_can_not_control_the_terminal() => Assert.Equal("a\n\t\uFFFD[2Jb", Log.Printable("a\r\n\t\u001b[2Jb"));
}
