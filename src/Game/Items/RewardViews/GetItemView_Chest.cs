using Velmoor.Engine.Drawing.Models;
using Velmoor.Engine.Sound;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.DevTools.Buttons;
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Items.RewardViews;

/// <summary>Lets a reward rise out of a chest, one card for each tap, and at last shows all of it together.</summary>
public sealed class GetItemView_Chest : GetItemView
{
    private const float LidSeconds = 0.4f;
    private const float RiseSeconds = 0.4f;
    private const float SecondsToReadOne = 0.8f; // no summary follows it
    private const float SummaryStepSeconds = 0.1f;
    private const int RareEnoughForFanfare = 3;

    private static readonly Vector2 InChest = new(0f, -420f);
    private static readonly Vector2 Risen = new(0f, 315f);

    [ThreadStatic] private static List<GetItemView_Chest>? _views; // the oldest is first

    private IReadOnlyList<GameItem> _items = [];
    private int _index; // of the next to be revealed
    private bool _hasEnded;
    private Routine? _step;
    private Tween? _motion;

    /// <summary>Any chest view is about to go.</summary>
    [field: ThreadStatic]
    public static event Action? OnClose;

    /// <summary>This one is about to go.</summary>
    public event Action? Closed;

    public static bool IsOpen => _views?.Exists(static view => view.ActiveAndEnabled) ?? false;
    internal static GetItemView_Chest? Newest => _views?.FindLast(static view => view.Exists());

    /// <summary>Null where nothing comes out of a chest, as after a merge.</summary>
    public LuckyChestView? LuckyChest { get; set; }

    /// <summary>Holds the one card, with its shine.</summary>
    public required Box ItemCardArea { get; set; }
    public required GetItemCard ItemCard { get; set; }
    public required Image Shine { get; set; }
    public required CanvasGroup ItemNameGroup { get; set; }
    public required Label ItemNameText { get; set; }
    public required RewardGrid Summary { get; set; }
    public required Label TapToText { get; set; }

    /// <summary>Counts from the moment when the lid is open, or the summary is whole.</summary>
    public float TapDelay { get; set; } = 1f;
    public float IdleHintDelay { get; set; } = 3f;
    public float IdleHintFadeDuration { get; set; } = 0.35f;
    public float CloseDelay { get; set; } = 1f;

    private bool IsSummaryDue => _items.Count > 1 && !_hasEnded;

    protected override void OnCreated() => (_views ??= []).Add(this);

    protected override void OnTeardown() => _views!.Remove(this);

    /// <summary>A chest that comes while another is open waits, inactive, until that one has closed.</summary>
    public override void Bind(IReadOnlyList<GameItem> items)
    {
        (_items, _index, _hasEnded) = (items, 0, false);
        LuckyChest?.IsBook = items.All(static item => item is SkillSaveData);
        Summary.Prepare(items.Count);
        Summary.Object.Active = false;
        ItemCardArea.Object.Active = items.Count > 0;
        if (_views!.FindLast(view => view != this && view.Exists()) is { } ahead)
        {
            Object.Active = false;
            ahead.Closed += Open;
        }
        else
        {
            Open();
        }
    }

    /// <summary>Reveals the next item.</summary>
    [Button]
    public void Play()
    {
        if (_index < _items.Count)
            Begin(Reveal());
        else
            Log.Error("[GetItem] No items to display or index out of range.", this);
    }

    public void SetItemName(string equipmentKey) => ItemNameText.Text = Translate.T("Equipments/EquipmentName_" + equipmentKey);

    public void CloseView()
    {
        Object.Destroy(); // first, so that listeners find no chest open
        Closed?.Invoke();
        OnClose?.Invoke();
    }

    protected override void CloseAtOnce() => CloseView();

    private void Open()
    {
        Object.Active = true;
        Begin(_items.Count > 0 ? Reveal() : AwaitTap(0f));
    }

    private void HandleNextButtonClicked()
    {
        if (_index < _items.Count)
            Play();
        else
            Begin(IsSummaryDue ? ShowSummary() : Leave());
    }

    private void Begin(IEnumerator<Wait> step)
    {
        _step?.Stop();
        NextButton.Interactable = false;
        TapToText.Object.Active = false;
        _step = Start(step);
    }

    private IEnumerator<Wait> Reveal()
    {
        ItemCard.Bind(_items[_index++]);
        ItemCard.SetNameText("");
        var look = ItemCard.Look;
        ItemNameText.Text = look.Name;
        Shine.Color = look.Rarity == 0 ? Palette.Gold.WithAlpha(0.5f) : RarityPaint.Of(look.Rarity);

        _motion?.Kill();
        // The light rises with the first card and stays, and so does the lid: with each card they would flash at whoever taps fast.
        var isFirst = _index == 1;
        var (rising, from, to) = isFirst ? (ItemCardArea, InChest, Risen) : (ItemCard.Get<Box>(), InChest - Risen, Vector2.Zero);
        (ItemNameGroup.Alpha, rising.AnchoredPosition, rising.Transform.LocalScale) = (0f, from, Vector3.Zero);
        var delay = isFirst && LuckyChest is not null ? LidSeconds : 0f;
        if (isFirst)
            LuckyChest?.OpenChest(delay);
        _motion = new Sequence()
            .Insert(delay, () => Audio.Play(look.Rarity >= RareEnoughForFanfare ? "moments/RareFind" : "interface/Reward"))
            .Insert(delay, Tween.Value(from, to, RiseSeconds, place => rising.AnchoredPosition = place).With(Ease.OutSine))
            .Insert(delay, rising.Transform.ScaleTo(Vector3.One, 0.2f))
            .Insert(delay + 0.25f, Tween.Value(0f, 1f, 0.25f, alpha => ItemNameGroup.Alpha = alpha).With(Ease.OutQuad))
            .Unscaled().On(this);
        var least = LuckyChest is not null && _items.Count == 1 ? SecondsToReadOne : RiseSeconds;
        yield return Wait.For(AwaitTap(delay + MathF.Max(TapDelay, least))); // the first tap may be meant to open the chest
    }

    private IEnumerator<Wait> ShowSummary()
    {
        _hasEnded = true;
        ItemNameText.Text = "";
        ItemCardArea.Object.Active = false;
        LuckyChest?.Object.Active = false;
        Summary.Object.Active = true;
        foreach (var item in _items)
        {
            yield return Wait.RealSeconds(SummaryStepSeconds);
            Summary.AddCard(item).TurnIn(SummaryStepSeconds, Ease.Linear);
            Audio.Play("finds/Count");
        }

        yield return Wait.For(AwaitTap(SummaryStepSeconds + TapDelay));
    }

    private IEnumerator<Wait> AwaitTap(float delay)
    {
        if (delay > 0f)
            yield return Wait.RealSeconds(delay);
        NextButton.Interactable = true;

        yield return Wait.RealSeconds(IdleHintDelay);
        TapToText.Text = Translate.T(_index < _items.Count || IsSummaryDue ? "GetItemView_TapToNext" : "GetItemView_TapToClose");
        TapToText.Object.Active = true;
        var group = TapToText.Get<CanvasGroup>();
        Tween.Value(0f, 1f, IdleHintFadeDuration, alpha => group.Alpha = alpha).With(Ease.OutQuad).Unscaled().On(group);
    }

    private IEnumerator<Wait> Leave()
    {
        var group = Get<CanvasGroup>();
        Tween.Value(1f, 0f, CloseDelay, alpha => group.Alpha = alpha).Unscaled().On(group);
        yield return Wait.RealSeconds(CloseDelay);
        CloseView();
    }

    [Template("GetItemView_Chest")]
    private static void BuildWithChest(SceneObject root) => Build(root, hasChest: true);

    [Template("GetItemView_Merge")]
    private static void BuildForMerge(SceneObject root) => Build(root, hasChest: false);

    private static void Build(SceneObject root, bool hasChest)
    {
        root.Add(new Canvas { Order = TopSortingOrder }); // also over a popup that the grant makes open
        root.Add<CanvasGroup>();
        var ground = AddGround(root);
        var content = root.AddChild("Content", new CanvasGroup { BlocksPointer = false }).Object;
        var chest = hasChest ? LuckyChestView.Add(content).At(Spot.Center, 0f, -380f) : null;
        var area = content.AddChild("CardArea", new Box()).Sized(330f, 330f).At(Spot.Center);
        var name = AddCaption(content, "ItemName", "", Letters.Title).Sized(960f, 90f).At(Spot.Center, 0f, 60f);
        var hint = AddCaption(content, "TapHint", "", Letters.Centered).Sized(900f, 60f).At(Spot.Center, 0f, -670f); // below the chest
        hint.Object.Add<CanvasGroup>();
        var view = root.Add(new GetItemView_Chest
        {
            NextButton = ground,
            LuckyChest = chest,
            ItemCardArea = area,
            Shine = LuckyChestView.AddRays(area.Object, 1100f),
            ItemCard = GetItemCard.Add(area.Object, side: 330f),
            ItemNameGroup = name.Object.Add<CanvasGroup>(),
            ItemNameText = name,
            Summary = RewardGrid.Add(content),
            TapToText = hint,
            TapDelay = hasChest ? 0.2f : 0.6f, // as soon as the card is seen: the hundredth chest must not hold anybody up
            IdleHintDelay = 1f,
            CloseDelay = 0.15f,
        });
        ground.OnClick.Wire(view.HandleNextButtonClicked);
    }
}
