using Velmoor.Engine.Animation;
using Velmoor.Engine.Assets;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Text;
using Library = Velmoor.Engine.Assets.Assets;

namespace Velmoor.Engine.Tests.Files;

public class AssetsTests
{
    [Fact]
    public void Each_kind_is_found_by_its_path_to_the_letter_and_what_is_missing_is_null()
    {
        Assert.Same(Template.Named("TestLever"), Library.Load<Template>("TestLever"));
        Assert.Equal("Person", Library.Load<AnimatorController>("Person")?.Name);
        Assert.Equal(Icons.Names.First(), (Library.Load<Sprite>("SkillIcons/" + Icons.Names.First()) as IconSprite)?.Name);
        Assert.Equal("services", Library.Load<TextAsset>("settings/services.json")?.Name);
        Assert.True(Library.Load<ServiceFile>("services")?.KeepsReports);
        Assert.Same(Library.Load<ServiceFile>("services"), Library.Load<ServiceFile>("services"));

        Assert.Null(Library.Load<TextAsset>("settings/Services.json"));
        Assert.Null(Library.Load<Template>("Unheard"));
        Assert.Null(Library.Load<AnimatorController>("Unheard"));
        Assert.Null(Library.Load<Sprite>("Unheard"));
        Assert.Null(Library.Load<ServiceFile>("Unheard"));
        var mistake = Assert.Throws<InvalidDataException>(() => Library.Load<LeverFile>("services"));
        Assert.StartsWith("settings/services.json, line 2", mistake.Message);
    }

    private sealed record ServiceFile(
        string DatabaseUrl, string TestDatabaseUrl, string ServerSettingsDatabaseUrl, string AccountsUrl, string TokensUrl, string ApiKey,
        string TimeUrl, string WorldTimeUrl, bool KeepsReports);

    private sealed record LeverFile(float Length);
}
