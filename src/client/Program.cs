using System.CommandLine;
using Client;
using Hollin;

var scene = new Option<string>("--scene") { Description = "Opens this scene in place of the game.", HelpName = "name" };
var size = new Option<string>("--size") { Description = "The window's size in pixels, 1280x720 if not given.", HelpName = "width x height" };
var frames = new Option<int>("--frames") { Description = "Ends after this many frames; fails when an error was logged.", HelpName = "count" };
var screenshot = new Option<string>("--screenshot") { Description = "Writes the last frame to this PNG file.", HelpName = "file" };
var data = new Option<string>("--data") { Description = "Keeps settings and saved games in this folder: two players on one machine take two.", HelpName = "folder" };
size.Validators.Add(result =>
{
    if (!TryReadSize(result.GetValueOrDefault<string>(), out _))
        result.AddError("--size wants width and height in pixels, such as 1280x720.");
});

var command = new RootCommand("A real-time strategy game on the bottom of the sea.") { scene, size, frames, screenshot, data };
command.SetAction(arguments =>
{
    TryReadSize(arguments.GetValue(size), out var pixels);
    return new GameClient(new ClientOptions(arguments.GetValue(scene), pixels, arguments.GetValue(frames), arguments.GetValue(screenshot), arguments.GetValue(data))).Run();
});
return command.Parse(args).Invoke();

static bool TryReadSize(string? text, out int2 pixels)
{
    pixels = new int2(1280, 720);
    if (text == null)
        return true;
    var parts = text.Split('x');
    if (parts.Length != 2 || !int.TryParse(parts[0], out int width) || !int.TryParse(parts[1], out int height) || width < 64 || height < 64)
        return false;
    pixels = new int2(width, height);
    return true;
}
