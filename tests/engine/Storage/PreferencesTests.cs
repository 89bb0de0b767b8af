using Nightlore.Engine;
using Xunit;

namespace Nightlore.Tests;

public sealed class PreferencesTests
{
    [Fact]
    public void Settings_that_may_not_be_read_are_not_replaced()
    {
        Assert.SkipWhen(Environment.IsPrivilegedProcess, "No file is closed to this user.");
        if (OperatingSystem.IsWindows())
            return;
        using var host = new Host();
        var (settings, file) = (host.Part<Preferences>(), host.Part<DataFolder>().PathOf("preferences.json"));
        settings.SetInt("Loudness", 7);

        File.SetUnixFileMode(file, UnixFileMode.None);
        var later = new Preferences(host);
        Assert.Equal(0, later.GetInt("Loudness"));
        later.SetInt("Brightness", 3);
        File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite);
        Assert.Equal(7, later.GetInt("Loudness"));
    }
}
