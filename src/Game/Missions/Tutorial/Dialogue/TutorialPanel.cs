using Velmoor.Engine.Input;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Text;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Engine.Ui.Pointing;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Missions.Tutorial.Dialogue;

/// <summary>Types out what people say to the player, line by line, while the game stands still.</summary>
public sealed class TutorialPanel : Component, IClickedThrough
{
    public const float UseCurrentTimeScale = -1f;
    public const string HeroSpeakerTerm = "Tutorial/Speaker_Hero";

    private const float PortraitSize = 198f;
    private const float TopOfPortrait = PortraitSize + 24f; // over the foot of the paper

    [ThreadStatic] private static float? _activeRequestedTimeScale;

    private readonly Queue<TutorialDialogueLine> _linesToCome = [];
    private Action? _onSequenceFinished;
    private Routine? _typing;
    private float _nextAdvanceAllowedAt;

    public required Box Paper { get; set; }

    /// <summary>What is on the paper of a letter only.</summary>
    public required SceneObject Post { get; set; }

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

    /// <summary>The whole talk, from the first line to the last.</summary>
    public IReadOnlyList<TutorialDialogueLine> Lines { get; private set; } = [];

    private bool IsTyping => _typing is { IsRunning: true };
    private float Now => UseUnscaledTime ? Time.UnscaledNow : Time.Now;

    protected override void OnActivated()
    {
        UIPauseManager.AcquirePause(this);
        UIController.GiveStage(this);
    }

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
        UIController.TakeStageBack(this);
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
        Lines = [.. lines];
        _linesToCome.Clear();
        foreach (var line in Lines)
            _linesToCome.Enqueue(line);
        Object.Active = true;
        Object.MoveToFront();
        Speaker.TurnToEachOther(Lines);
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

    /// <summary>How far up the paper reaches with the longest of the lines, as a share of the window's height.</summary>
    public float MeasureTop()
    {
        var (text, most) = (Message.Text, 0f);
        foreach (var line in Lines)
        {
            Message.Text = TextOf(line.MessageTerm);
            most = MathF.Max(most, Paper.Height);
        }

        Message.Text = text;
        return (Paper.AnchoredPosition.Y + MathF.Max(most, TopOfPortrait)) / Box.Of(Object).Height;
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
        LookLike(isLetter: Speaker.Writes(line.SpeakerNameTerm));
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

    /// <summary>Nobody should wait for a letter to move its mouth: it has a stamp, a postmark and somebody's handwriting.</summary>
    private void LookLike(bool isLetter)
    {
        Paper.Get<Panel>().Look = isLetter ? Palette.Letter : Palette.Paper;
        Post.Active = isLetter;
        Message.Style = Message.Style with { Italic = isLetter };
        Message.Color = isLetter ? Palette.LetterInk : Palette.Ink;
    }

    [Template("TutorialPanel")]
    private static void Build(SceneObject root)
    {
        root.AddChild("Shade", new Backdrop { Color = Color.Clear, Blurs = false }); // the scene stays bright
        var paper = root.AddChild("Paper", new Panel { Look = Palette.Paper }).Between(0f, 0f, 1f, 0f, new Margins(30f, 0f));
        paper.Box.Pivot = new Vector2(0.5f, 0f);
        paper.Box.AnchoredPosition = new Vector2(0f, 66f);
        (paper.Box.FitsHeight, paper.Box.MaxWidth) = (true, 1500f);
        paper.Object.Add(new ColumnLayout { Padding = new Margins(246f, 54f, 48f, 33f) });

        var post = paper.Object.AddChild("Post", new Box()).Filling().Object;
        Kit.Icon(post, "Stamp", "PostageStamp", 250f).At(Spot.BottomLeft, -3f, -3f);
        var frame = paper.Object.AddChild("Frame", new Panel { Look = Palette.Frame }).Sized(PortraitSize, PortraitSize)
            .At(Spot.BottomLeft, 24f, TopOfPortrait - PortraitSize);
        var portrait = frame.Object.AddChild("Portrait", new Image { KeepsAspect = true }).Filling(6f);
        Kit.Icon(post, "Postmark", "Postmark", 138f).At(Spot.TopRight, -225f, 66f);
        var message = Kit.Label(paper.Object, "Message", "", Letters.Text with { Size = 44f, VerticalAlign = TextAlign.Start });

        var top = paper.Object.AddChild("Top", new RowLayout { Alignment = Spot.Left }).Between(0f, 1f, 1f, 1f, new Margins(240f, -48f, 228f, -36f));
        var banner = top.Object.AddChild("Banner", new Panel { Look = Palette.Banner }).Object;
        banner.Add(new RowLayout { Padding = new Margins(36f, 6f), Alignment = Spot.Center });
        var name = Letters.Caption with { Wrap = false, Overflow = TextOverflow.Ellipsis }; // the player may have written it
        var speaker = Kit.Label(banner, "Speaker", "", name, Palette.Cream, outline: 4f);
        var skip = Kit.Button(paper.Object, "Skip", "Tutorial/Skip", Meaning.Plain).Sized(180f, 96f).At(Spot.TopRight, -36f, 54f);
        skip.TakesDoubleClicks = false; // the next talk may stand there at once
        var next = Kit.Button(paper.Object, "Next", "", Meaning.Go, icon: "ArrowRight").Sized(138f, 96f).At(Spot.BottomRight, -36f, -63f);

        var panel = root.Add(new TutorialPanel
        {
            Paper = paper.Box,
            Post = post,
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
