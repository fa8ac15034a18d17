using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Texts;

/// <summary>Puts a caption over a scene, for pictures of the game: <c>./play --scene captions</c>.</summary>
public sealed class ScreenshotBanner : Component
{
    private ScreenShotMessage? _clonedMessageBox;
    private int _index;

    public Color TitleTextColor { get; set; } = Color.White;
    public Color SubTitleTextColor { get; set; } = Color.White;
    public List<ScreenshotLocalizations> Messages { get; set; } = [];
    public required Template TextBoxTemplate { get; init; }
    public required SceneObject TextBoxContainer { get; init; }

    protected override void OnStarted() => SetCaptureIndex(0);

    public List<ScreenshotLocalizations> GetLocalizations() => Messages;

    public void SetCaptureIndex(int index)
    {
        if (Messages.ElementAtOrDefault(index) is not { } message)
        {
            Log.Warning($"[ScreenshotBanner] There is no caption {index}; there are {Messages.Count}.");
            return;
        }

        _index = index;
        _clonedMessageBox?.Object.DestroyNow();
        _clonedMessageBox = TextBoxTemplate.Instantiate(TextBoxContainer).Get<ScreenShotMessage>();
        _clonedMessageBox.SetText(message.Title, message.SubTitle);
        _clonedMessageBox.SetTextColor(TitleTextColor, SubTitleTextColor);
    }

    [Button("Next caption")]
    public void ShowNext() => SetCaptureIndex((_index + 1) % Math.Max(1, Messages.Count));

    [Template("captions", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        Template.Named("area:Area0").Instantiate(root);
        var banner = root.AddChild("Banner", new Canvas { Order = 15 }).Object;
        banner.Add(new ScreenshotBanner
        {
            TextBoxTemplate = Template.Named("ScreenShotMessage"),
            TextBoxContainer = banner,
            SubTitleTextColor = Color.Hex(0xFFE98A),
            Messages = [new("English", "Everything lost ends up somewhere", "Go and get it back"), new("繁體中文", "遺失的東西總有去處", "去把它找回來")],
        });
        Arena.Stage(root, () => ButtonPanel.Show(banner));
    }
}

/// <summary>A caption in one language.</summary>
public sealed record ScreenshotLocalizations(string Langauge, string Title, string SubTitle);

/// <summary>The two lines of a caption.</summary>
public sealed class ScreenShotMessage : Component
{
    public required Label TitleText { get; init; }
    public required Label SubtitleText { get; init; }

    public void SetText(string title, string subtitle) => (TitleText.Text, SubtitleText.Text) = (title, subtitle);

    public void SetTextColor(Color title, Color subTitle) => (TitleText.Color, SubtitleText.Color) = (title, subTitle);

    [Template("ScreenShotMessage")]
    private static void Build(SceneObject root)
    {
        root.Add(new ColumnLayout { Spacing = 12f }).Sized(1020f).At(Spot.Bottom, 0f, 160f);
        root.Add(new ScreenShotMessage
        {
            TitleText = Kit.Label(root, "Title", "", Letters.Caption with { Size = 84f }, Color.White, outline: 8f),
            SubtitleText = Kit.Label(root, "Subtitle", "", Letters.Caption with { Size = 56f }, Color.White, outline: 6f),
        });
    }
}
