using Velmoor.Engine.Ui;
using Velmoor.Game.Actors.Rows;
using Velmoor.Game.Items.FlyOuts;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Missions.Wanted;

/// <summary>The wall of wanted posters. After a kill it stamps the foe's poster, pays, and closes by itself.</summary>
public sealed class MainObjectiveView : PopUpView
{
    internal const string TemplateName = "PopUPMenuUI_MainObjectiveForPlayer";

    private readonly List<MainObjectiveCardView> _cards = [];
    private CharacterData[] _presented = [];
    private Action<CharacterData[]>? _onClosed;
    private Routine? _presentation;

    public required SceneObject CardRoot { get; set; }
    public required ScrollView Wall { get; set; }
    public float AutoCloseDelaySeconds { get; set; } = 0.5f;
    public float CoinBurstDelayAfterDefeatSeconds { get; set; } = 0.4f;

    protected override void OnTeardown()
    {
        MainObjectiveFeature.ProgressChanged -= Refresh;
        _onClosed?.Invoke(_presented);
    }

    /// <param name="presented">Whose posters get their stamp now.</param>
    public void Initialize(CharacterData[] presented, Action<CharacterData[]> onClosed)
    {
        _presented = presented;
        _onClosed = onClosed;
        _cards.AddRange(WantedList.GetObjectives().Select(foe => MainObjectiveCardView.Add(CardRoot, foe)));
        MainObjectiveFeature.ProgressChanged += Refresh;
        Refresh();

        var first = presented.FirstOrDefault() ?? WantedList.FindNext();
        if (_cards.Find(card => card.Foe == first) is { } inSight)
            Wall.Reveal(inSight.Box);
        if (presented.Length > 0)
            _presentation = Start(PlayDefeatPresentation());
    }

    public override void CloseView()
    {
        _presentation?.Stop();
        PlayPopupCloseAnimation(() => UIController.CloseUIImmediately(Object));
    }

    private void Refresh()
    {
        var next = WantedList.FindNext();
        foreach (var card in _cards)
            card.Bind(next);
    }

    private IEnumerator<Wait> PlayDefeatPresentation()
    {
        var stamped = _cards.FindAll(card => card.IsStamped && _presented.Contains(card.Foe));
        var stamps = stamped.ConvertAll(card => card.PlayDefeatPresentation(afterSeconds: PopupShowDuration));
        yield return Wait.Until(() => stamps.TrueForAll(static stamp => !stamp.IsActive));
        yield return Wait.RealSeconds(CoinBurstDelayAfterDefeatSeconds);

        foreach (var card in stamped)
        {
            if (CoinBurstController.Instance is not { } bursts)
                break;
            var hasLanded = false;
            bursts.PlayRewardBurst(WantedList.ResolveRewardItems(card.Foe), card.Transform, () => hasLanded = true);
            yield return Wait.Until(() => hasLanded);
        }

        yield return Wait.RealSeconds(AutoCloseDelaySeconds);
        _presentation = null;
        CloseView();
    }

    [Template(TemplateName)]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Missions/WantedTitle", isFull: true, isBroad: true);
        var wall = window.Scroll("Wall");
        window.AsPopup(new MainObjectiveView { Wall = wall.View, CardRoot = wall.Grid("Posters", leastWidth: 420f, spacing: 21f).Object });
    }
}
