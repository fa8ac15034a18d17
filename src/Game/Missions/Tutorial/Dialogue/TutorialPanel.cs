using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Windows;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>Types out what people say to the player, line by line, while the game stands still.</summary>
public sealed class TutorialPanel : Component
{
    public const float UseCurrentTimeScale = -1f;
    public const string HeroSpeakerTerm = "Tutorial/Speaker_Hero";

    [ThreadStatic] private static float? _activeRequestedTimeScale;

    private readonly Queue<TutorialDialogueLine> _linesToCome = [];
    private Action? _onSequenceFinished;
    private Routine? _typing;
    private float _nextAdvanceAllowedAt;

    public required Box Paper { get; set; }
    public required Image Portrait { get; set; }
    public required Label Message { get; set; }
    public required Label SpeakerName { get; set; }
    public required Button NextButton { get; set; }

    /// <summary>Seconds for each character.</summary>
    public float TypingSpeed { get; set; } = 0.03f;

    public float MinimumLineDisplayTime { get; set; } = 2f;
    public bool UseUnscaledTime { get; set; } = true;
    public bool IsPlaying => Object.ActiveInHierarchy;

    /// <summary>The whole line, also while it is being typed.</summary>
    public string Line { get; private set; } = "";

    public string SpeakerTerm { get; private set; } = "";

    /// <summary>The last line stands there whole.</summary>
    public bool HasShownAll => IsPlaying && _linesToCome.Count == 0 && !IsTyping;

    /// <summary>As a share of the window's height.</summary>
    public float TopOfPaper
    {
        get
        {
            Span<Vector3> corners = stackalloc Vector3[4];
            Paper.GetWorldCorners(corners);
            return corners[1].Y / Screen.Height;
        }
    }

    private bool IsTyping => _typing is { IsRunning: true };
    private float Now => UseUnscaledTime ? Time.UnscaledNow : Time.Now;

    protected override void OnActivated() => UIPauseManager.AcquirePause(this);

    protected override void OnFrameUpdate()
    {
        NextButton.Object.Active = !IsTyping && Now >= _nextAdvanceAllowedAt;
        Paper.Object.Active = !CoverView.IsAnyOpen; // a reward comes first, and the keys are meant for that
        if (Paper.Object.Active && Controls.WasConfirmPressed)
            Advance();
    }

    protected override void OnPointerClick(PointerEvent pointer) => OnPanelClicked();

    protected override void OnDeactivated()
    {
        ClearActiveTimeScaleOverride();
        UIPauseManager.ReleasePause(this);
    }

    /// <summary>The time scale that the line on screen asks for. The panel's own pause outweighs it.</summary>
    public static bool TryGetActiveTimeScaleOverride(out float timeScale)
    {
        timeScale = _activeRequestedTimeScale ?? 1f;
        return _activeRequestedTimeScale is not null;
    }

    public static void ClearActiveTimeScaleOverride()
    {
        _activeRequestedTimeScale = null;
        TimeScale.Release(typeof(TutorialPanel));
    }

    public void PlaySequence(TutorialDialogueSequence? sequence, Action? onFinished) => PlaySequence(sequence?.Lines ?? [], onFinished);

    public void PlaySequence(IEnumerable<TutorialDialogueLine> lines, Action? onFinished)
    {
        ClearActiveTimeScaleOverride();
        _onSequenceFinished = onFinished;
        _linesToCome.Clear();
        foreach (var line in lines)
            _linesToCome.Enqueue(line);
        Object.Active = true;
        Object.MoveToFront();
        ShowNextLine();
    }

    /// <summary>Completes the line that is being typed, or goes on once there was time to read it.</summary>
    public void Advance()
    {
        if (!IsPlaying)
            return;

        if (IsTyping)
        {
            _typing!.Stop();
            Message.ShownCharacters = int.MaxValue;
        }
        else if (Now >= _nextAdvanceAllowedAt)
        {
            ShowNextLine();
        }
    }

    public void OnPanelClicked() => Advance();

    /// <summary>Ends the sequence here.</summary>
    public void Close()
    {
        _linesToCome.Clear();
        Object.Active = false;
        var onFinished = _onSequenceFinished;
        _onSequenceFinished = null; // first, for it may play the next sequence
        onFinished?.Invoke();
    }

    internal static string TextOf(string term) => Terms.Find(term) is { } text && !string.IsNullOrWhiteSpace(text) ? text : term;

    private void ShowNextLine()
    {
        if (_linesToCome.TryDequeue(out var line))
            BindLine(line);
        else
            Close();
    }

    private void BindLine(TutorialDialogueLine line)
    {
        _nextAdvanceAllowedAt = Now + MinimumLineDisplayTime;
        if (line.TimeScale >= 0f)
        {
            _activeRequestedTimeScale = line.TimeScale;
            TimeScale.Hold(typeof(TutorialPanel), line.TimeScale);
        }

        SpeakerTerm = line.SpeakerNameTerm;
        SpeakerName.Text = Speaker.NameOf(line.SpeakerNameTerm);
        SpeakerName.Object.Parent!.Active = !string.IsNullOrWhiteSpace(SpeakerName.Text);
        Portrait.Sprite = line.Portrait;
        Portrait.Object.Parent!.Active = line.Portrait is not null;
        NextButton.Object.Active = false;
        Line = TextOf(line.MessageTerm);
        _typing?.Stop();
        _typing = Start(TypeText());

        Audio.Play("interface/Letter");
        Tween.KillAll(Paper);
        Tween.Value(new Vector3(0.95f), Vector3.One, 0.22f, scale => Paper.Transform.LocalScale = scale).With(Ease.OutBack).Unscaled().On(Paper);
    }

    private IEnumerator<Wait> TypeText()
    {
        (Message.Text, Message.ShownCharacters) = (Line, 0);
        for (var nextAt = Now; Message.ShownCharacters < Message.Layout.Text.Length; nextAt += TypingSpeed)
        {
            while (CoverView.IsAnyOpen || Now < nextAt) // a long frame writes several letters
            {
                yield return Wait.Frame;
                nextAt = CoverView.IsAnyOpen ? Now : nextAt;
            }

            Message.ShownCharacters++;
        }
    }

    [Template("TutorialPanel")]
    private static void Build(SceneObject root)
    {
        root.AddChild("Shade", new Backdrop { Color = Palette.Dim.WithAlpha(0.3f), Blurs = false });
        var paper = root.AddChild("Paper", new Panel { Look = Palette.Paper }).Between(0f, 0f, 1f, 0f, new Margins(30f, 0f));
        paper.Box.Pivot = new Vector2(0.5f, 0f);
        paper.Box.AnchoredPosition = new Vector2(0f, 240f);
        paper.Box.Resize(height: 380f);
        paper.Object.Add(new RowLayout { Spacing = 30f, Padding = new Margins(36f, 66f, 42f, 42f), Alignment = Spot.Left });

        var frame = paper.Object.AddChild("Frame", new Panel { Look = Palette.Frame }).Sized(260f, 260f);
        var portrait = frame.Object.AddChild("Portrait", new Image { KeepsAspect = true }).Filling(6f);
        var style = Letters.Text with { Size = 48f, VerticalAlign = TextAlign.Start };
        var message = Kit.Label(paper.Object, "Message", "", style).Flexible(1f, 1f);
        (message.Box.PreferredWidth, message.Box.PreferredHeight) = (0f, 0f); // the text grows, its box does not

        var banner = paper.Object.AddChild("Banner", new Panel { Look = Palette.Banner }).Sized(height: 92f).At(Spot.TopLeft, 42f, 46f);
        banner.Object.Add(new RowLayout { Padding = new Margins(42f, 6f), Alignment = Spot.Center });
        var speaker = Kit.Label(banner.Object, "Speaker", "", Letters.Caption with { Size = 46f, Wrap = false }, Palette.Cream, outline: 4f);
        var skip = Kit.Button(paper.Object, "Skip", "Tutorial/Skip", Meaning.Plain).Sized(190f, 96f).At(Spot.TopRight, -42f, 50f);
        var next = Kit.Button(paper.Object, "Next", "", Meaning.Go, icon: "ArrowRight").Sized(150f, 102f).At(Spot.BottomRight, -42f, -48f);

        var panel = root.Add(new TutorialPanel
        {
            Paper = paper.Box,
            Portrait = portrait,
            Message = message,
            SpeakerName = speaker,
            NextButton = next,
        });
        Box.Of(root);
        skip.OnClick.Wire(panel.Close);
        next.OnClick.Wire(panel.OnPanelClicked);
    }
}
