namespace Velmoor.Services.Tests;

public sealed class DrawnGameTests
{
    [Fact]
    public async Task Slow_work_leaves_the_thread_that_draws()
    {
        using var folder = new TemporaryFolder();
        using var services = new ServiceHost(new ServiceSettings(), TimeProvider.System, folder.File("desktop"));
        await services.StartAsync();

        var signUp = services.Accounts.SignUpAsync("mira@mill.example", "blue door"); // a slow hash
        Assert.False(signUp.IsCompleted);
        Assert.Equal("mira@mill.example", (await signUp).Email);
    }
}
