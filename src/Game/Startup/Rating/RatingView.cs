/*
 * Asks the player for a rating and keeps the answers as flags in Preferences. OpenIfDue tests
 * those flags and calls Open, which brings up the popup that Build lays out and hands it its
 * situation through Init. Either answer marks the situation as asked, and so does a close through
 * CloseView; five stars also sets the flag that silences OpenIfDue in all situations.
 */
using Velmoor.Engine.Storage;
using Velmoor.Game.Startup.Settings;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Startup.Rating;

/// <summary>Asks how the player likes the game, once at each of a few good moments, and never again after five stars.</summary>
public sealed class RatingView : PopUpView
{
    public const string FiveStarKey = "Rating_FiveStar";

    private string _situation = "";

    /// <summary>The store's page.</summary>
    public string AndroidURL { get; set; } = Links.Current.Store;

    /// <summary>
    /// The situation "Camp" is stored as "RatingShown_Camp". With another prefix the stored answers
    /// would no longer be found, and players would be asked again.
    /// </summary>
    public static string SituationKey(string situation) => "RatingShown_" + situation;

    public static bool HasAnswered(string situation) => Preferences.GetInt(FiveStarKey) == 1 || Preferences.GetInt(SituationKey(situation)) == 1;

    /// <summary>Asks, unless the player has answered or there is no store to send them to.</summary>
    public static void OpenIfDue(string situation)
    {
        if (Links.Current.Store.Length > 0 && !HasAnswered(situation))
            Open(situation);
    }

    /// <summary>
    /// If no popup comes up, Init is skipped and nothing is stored, so the situation stays due.
    /// </summary>
    public static void Open(string situation) =>
        UIController.PopupUI(Template.Named("RatingView_KIV"), UILayers.Prompts, fadeOtherUIs: true)?.Get<RatingView>().Init(situation);

    public void Init(string situation) => _situation = situation;

    public override void CloseView()
    {
        RememberSituation();
        base.CloseView();
    }

    private static void Remember(string key)
    {
        Preferences.SetInt(key, 1);
        Preferences.Save();
    }

    private void RememberSituation()
    {
        // Without Init there is no situation, and no flag is written for one.
        if (_situation.Length > 0)
            Remember(SituationKey(_situation));
    }

    private void Button_FiveStar()
    {
        // Both flags are saved before the store opens, so the answer holds even if the player
        // doesn't come back. This path doesn't call CloseView, so it has to remember the situation
        // itself.
        Remember(FiveStarKey);
        RememberSituation();
        App.OpenAddress(AndroidURL);
        UIController.CloseUIImmediately(Object);
        PauseView.Open(); // the hero is safe until the player is back
    }

    private void Button_OtherStar()
    {
        HintViewManager.PlayMessage("LowRating");
        CloseView();
    }

    [Template("RatingView_KIV")]
    private static void Build(SceneObject root)
    {
        var window = Kit.Window(root, "Settings/Rating_Title");
        var view = window.AsPopup(new RatingView());
        var stars = window.Row("Stars");
        for (var i = 0; i < 5; i++)
            stars.Icon("GoldStar", 120f);
        window.Text("Settings/Rating", style: Letters.Centered);
        var answers = window.Row();
        answers.Button("OtherStar", "Settings/Rating_Other", Meaning.Plain).OnClick.Wire(view.Button_OtherStar);
        answers.Button("FiveStar", "Settings/Rating_Five", Meaning.Go).OnClick.Wire(view.Button_FiveStar);
    }
}
