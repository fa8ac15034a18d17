/*
 * Tests which announcement a player gets, from the operators' remote configuration or from the
 * version's own term, and that the view shows it once. The first test goes through a server and a
 * running scene. The others call the resolving methods directly with versions and languages,
 * without a game.
 */
using System.Globalization;
using Velmoor.Game.DevTools.WaysIn;
using Velmoor.Game.Startup.Announcements;
using Velmoor.Services.Embedded;

namespace Velmoor.Game.Tests.Startup;

public class AnnouncementTests
{
    [Theory]
    [InlineData(3, false)]
    [InlineData(4, true)]
    public void News_are_shown_once_to_those_who_are_past_the_hedge(int mission, bool isShown)
    {
        using var server = new EmbeddedServer(TimeProvider.System);
        using var game = MissionScene.Play(mission, Devices.On(server));
        server.Publish("Announcement", """{ "useFirebase": true, "id": "socks", "defaultContent": "More socks" }""");
        // Fetches twice in one game. For mission 4 the first round expects the text and the second
        // no view at all, as the news has been seen; for mission 3 both rounds expect none.
        foreach (var text in (string?[])[isShown ? "More socks" : null, null])
        {
            game.Await(AnnouncementView.FetchAsync());
            game.Run(0.5f);
            Assert.Equal(text, Scene.Find<AnnouncementView>()?.ContentText.Text);
            Scene.Find<AnnouncementView>()?.CloseView();
            game.Run(0.5f);
        }
    }

    /// <summary>
    /// Both limits are inclusive, and an empty one doesn't limit. A limit may also be written as
    /// v130, which 1.3.0 just meets, while v131 shuts it out. For ko-KR the default text is
    /// expected although contentKo is set.
    /// </summary>
    [Theory]
    [InlineData("1.2.10", "en-GB", "", "1.3.0", "en")] // number by number, not 1210 against 130
    [InlineData("1.3.0", "ko-KR", "1.2.10", "1.3.0", "any")]
    [InlineData("1.3.1", "en", "", "1.3.0", null)]
    [InlineData("1.3.0", "zh-Hant", "v131", "", null)]
    [InlineData("1.3.0", "zh-Hant", "v130", "", "tw")]
    public void Operators_choose_versions_and_languages(string version, string language, string least, string most, string? content)
    {
        var config = new RemoteAnnouncementConfig
        {
            useFirebase = true,
            publicServerId = " live ",
            testServerId = "test",
            minVersion = least,
            maxVersion = most,
            defaultContent = "any",
            contentEn = "en",
            contentKo = "ko",
            contentZhTW = "tw",
        };
        // With false as the last argument the id comes from publicServerId, trimmed from " live "
        // to "live", and testServerId is ignored.
        Assert.Equal(content is null ? null : new Announcement("FirebaseAnnouncement/live", content), config.Resolve(version, language, false));
    }

    [Theory]
    [InlineData("de-AT", "Hallo")]
    [InlineData("zh-CN", "你好")] // the game has only texts in the other Chinese
    [InlineData("fr-FR", "Hello")]
    public void Players_read_it_in_their_own_language(string machine, string text)
    {
        var config = new RemoteAnnouncementConfig { useFirebase = true, id = "a", defaultContent = "Hello", contentDe = "Hallo", contentZhCN = "你好" };
        Assert.Equal(text, config.Resolve("1.0.0", Announcement.LanguageOf(CultureInfo.GetCultureInfo(machine)), false)?.Content);
    }

    /// <summary>
    /// Only terms under Annoucement/ count. 1.2.0 gets null although v1 and v3 are in the list, so
    /// there is no falling back to a neighbouring version.
    /// </summary>
    [Theory]
    [InlineData("1.2.3", "Annoucement/v3")]
    [InlineData("2.0.0", "Annoucement/v200")]
    [InlineData("1.2.0", null)]
    public void Without_operators_the_version_chooses_a_term(string version, string? term) =>
        Assert.Equal(term, Announcement.FindTerm(version, ["Annoucement/v1", "Annoucement/v3", "Annoucement/v7", "Annoucement/v200", "Other/v2"]));
}
