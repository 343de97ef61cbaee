%% if is.GET_ALL
router.get('/', async (req, res) => {
  res.json({ success: true, ...(await tableOf('<%table|js%>').list(req.query)) });
%% elif is.GET_ONE
router.get('/:id', async (req, res) => {
  res.json({ success: true, data: await tableOf('<%table|js%>').get(req.params.id) });
%% elif is.POST
router.post('/', async (req, res) => {
  res.status(201).json({ success: true, data: await tableOf('<%table|js%>').create(req.body) });
%% elif is.PUT
router.put('/:id', async (req, res) => {
  res.json({ success: true, data: await tableOf('<%table|js%>').update(req.params.id, req.body) });
%% else
router.delete('/:id', async (req, res) => {
  await tableOf('<%table|js%>').remove(req.params.id);
  res.json({ success: true, data: null });
%% end
});
