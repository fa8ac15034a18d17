using Velmoor.Engine.Ui;

namespace Velmoor.Game.Ui;

/// <summary>Shows the text of a term on its label, in whatever language the player reads. Switch it off to write the text yourself.</summary>
public sealed class LocalizedText : Component
{
    private string _term = "";

    /// <summary>May change what is shown, such as fill in numbers.</summary>
    public Func<string, string>? Finish { get; set; }

    public string Term
    {
        get => _term;
        set
        {
            _term = value;
            if (ActiveAndEnabled)
                Refresh();
        }
    }

    /// <summary>Writes a term on a label, or a text that is no term as it stands.</summary>
    public static void Write(Label label, string termOrText)
    {
        label.Text = Terms.Find(termOrText) ?? termOrText;
        if (Terms.Find(termOrText) is null)
        {
            Terms.ReportMissing(termOrText);
            label.Find<LocalizedText>()?.Enabled = false;
            return;
        }

        var follower = label.Object.GetOrAdd<LocalizedText>();
        (follower.Term, follower.Enabled) = (termOrText, true);
    }

    public void Refresh()
    {
        if (Terms.Find(_term) is { } text)
            Get<Label>().Text = Finish?.Invoke(text) ?? text;
    }

    protected override void OnActivated()
    {
        Terms.OnLanguageChanged += Refresh;
        Refresh();
    }

    protected override void OnDeactivated() => Terms.OnLanguageChanged -= Refresh;
}
