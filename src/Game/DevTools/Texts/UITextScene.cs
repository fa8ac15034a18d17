using System.Globalization;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.DevTools.Texts;

/// <summary><c>./play --scene texts</c>: shows a sample in one language after the other, then texts that no table holds, to try the fonts.</summary>
public sealed class UITextScene : Component
{
    private List<string> _languages = [];
    private int _currentIndex;

    /// <summary>Parts of the languages' names, in the order of the cycle.</summary>
    public List<string> PreferredLanguages { get; set; } = ["繁體", "English", "日本", "Vietnamese"];

    /// <summary>These end the cycle. Each switches translation off and shows itself.</summary>
    public List<string> NonTranslatedModes { get; set; } = ["即時生成文字", "tự động tạo"];

    public required Label SourceText { get; init; }

    /// <summary>Mirrors the sample without following the language by itself.</summary>
    public required Label DisplayText { get; init; }

    protected override void OnStarted()
    {
        var preferred = PreferredLanguages
            .SelectMany(part => Terms.Languages.Where(code => NamesOf(code).Contains(part, StringComparison.OrdinalIgnoreCase)))
            .Distinct().ToList();
        var others = Terms.Languages.Except(preferred).Take(PreferredLanguages.Count - preferred.Count);
        _languages = [.. preferred.Concat(others).Union(NonTranslatedModes.Where(IsNonTranslatedMode))];
        var current = IsTranslationEnabled() ? Terms.Language : GetFirstNonTranslatedMode() ?? Terms.Language;
        _currentIndex = Math.Max(0, _languages.IndexOf(current));
        DisplayText.Text = SourceText.Text;
    }

    public static bool IsTranslationEnabled() => Scene.Find<LocalizedText>(includeInactive: true)?.Enabled ?? true;

    /// <summary>Switched on again, each text looks up its term.</summary>
    public static void SetTranslationEnabled(bool enabled) =>
        Scene.FindAll<LocalizedText>(includeInactive: true).ForEach(text => text.Enabled = enabled);

    public bool IsNonTranslatedMode(string value) => value.Length > 0 && NonTranslatedModes.Contains(value);

    public string? GetFirstNonTranslatedMode() => NonTranslatedModes.Find(IsNonTranslatedMode);

    [Button("Next language")]
    public void CycleLanguage()
    {
        _currentIndex = (_currentIndex + 1) % _languages.Count;
        var choice = _languages[_currentIndex];
        SetTranslationEnabled(!IsNonTranslatedMode(choice));
        if (IsNonTranslatedMode(choice))
        {
            DisplayText.Text = choice;
            Log.Info($"[UITextScene] Switched mode to: {choice} (translation disabled)");
            return;
        }

        Terms.Language = choice;
        DisplayText.Text = SourceText.Text;
        Log.Info($"[UITextScene] Switched language to: {choice}");
    }

    /// <summary>A language is known by its code; people call it by its own name or its English one.</summary>
    private static string NamesOf(string code) => code == "zh-TW"
        ? "繁體中文 Traditional Chinese" // the system names it after the country
        : $"{CultureInfo.GetCultureInfo(code).NativeName} {CultureInfo.GetCultureInfo(code).EnglishName}";

    [Template("texts", Labels = "Scene")]
    private static void Build(SceneObject root)
    {
        var paper = Kit.In(root.Add(new Canvas()).Object).Panel("Paper");
        paper.Box.Sized(900f).At(Spot.Center);
        root.Add(new UITextScene { SourceText = paper.Heading("RegionContent/Retry", "Source"), DisplayText = paper.Heading("", "Display") });
        Arena.Stage(root, () => ButtonPanel.Show(root));
    }
}
